import { expect, test } from 'vitest';
import { generalTexts, planReminders, reminderTime } from './reminderTexts';

const titles = (facts: Parameters<typeof planReminders>[0]) =>
  planReminders(facts).messages.map(({ title }) => title);
const general = (...places: number[]) => places.map((place) => generalTexts[place - 1]!.title);

test('a waiting opponent is named first, then the groups', () => {
  const [looking, awaits] = ['Theo is looking for you!', 'Theo awaits your move!'];
  const [first, second] = ['Weekly Race is heating up🔥', 'Weekly Race is accelerating🚨'];
  const opponentName = 'Theo';
  expect(titles({ opponentName, groupNames: [] })).toEqual([looking, awaits, ...general(1, 2)]);
  expect(titles({ opponentName, groupNames: ['Owls', '$&'] })).toEqual([looking, first, awaits, second]);
  expect(titles({ groupNames: ['Owls'] })).toEqual([...general(1), first, ...general(2, 3)]);
});

test('the general texts take turns from run to run', () => {
  const first = planReminders({ groupNames: [] });
  expect(first.lastIndex).toBe(4);
  expect(titles({ groupNames: [], lastIndex: 4 })).toEqual(general(6, 1, 2, 3));
  expect(planReminders({ groupNames: [], lastIndex: 4 }).lastIndex).toBe(3);
});

test.each([
  ['21:59', '2026-05-02 21:59'],
  ['22:00', '2026-05-03 14:00'],
  ['05:59', '2026-05-02 14:00'],
  ['06:00', '2026-05-02 06:00'],
])('reminders never come at night: %s', (time, expected) => {
  expect(reminderTime(24, new Date(`2026-05-01 ${time}`))).toEqual(new Date(expected));
});
