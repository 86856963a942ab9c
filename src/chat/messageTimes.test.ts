import { expect, test } from 'vitest';
import { longTimeOfDay } from '../state/calendar';
import { dayLabel } from './messageTimes';

const now = new Date(2026, 4, 15, 9, 30);

test.each([
  [new Date(2026, 4, 15, 0, 5), 'Today', '12:05 AM'],
  [new Date(2026, 4, 14, 23, 59), 'Yesterday', '11:59 PM'],
  [new Date(2026, 4, 12, 13, 5), 'Tuesday', '01:05 PM'],
  [new Date(2026, 4, 5, 12, 0), 'May 5, 2026', '12:00 PM'],
])('%s is shown as %s, %s', (time, day, clock) => {
  expect([dayLabel(time, now), longTimeOfDay(time)]).toEqual([day, clock]);
});
