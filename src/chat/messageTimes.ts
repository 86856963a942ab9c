import { nowMillis } from '../backend/clock';
import { daysAgo, monthName, weekdayName } from '../state/calendar';
import { day, week } from '../state/durations';

/** Returns the title above the messages of a day. */
export function dayLabel(time: Date, now = new Date(nowMillis())): string {
  const days = daysAgo(time, now);
  if (days === 0) return 'Today';
  if (days === 1) return 'Yesterday';
  if (now.getTime() - time.getTime() < week + day) return weekdayName(time);
  return `${monthName(time)} ${time.getDate()}, ${time.getFullYear()}`;
}
