import { expect, test } from 'vitest';
import { Timestamp } from '../../../backend/Timestamp';
import type { InboxMessage } from '../../../records/groups/InboxMessage';
import { guessersText, nextNews } from './groupNews';

const hour = 3_600_000;
const now = 1000 * hour;
const goals = { raceId: 'now', raceStart: now - 2.5 * hour, questStart: now - 1.5 * hour };
const message = (id: string, type: string, hoursAgo: number, details: object, groupId = 'owls') =>
  ({
    id,
    type,
    groupId,
    time: Timestamp.fromMillis(now - hoursAgo * hour),
    isComplete: true,
    ...details,
  }) as unknown as InboxMessage;

test('a lost streak comes first, then all points together; messages of other groups are ignored', () => {
  const points = [
    message('p1', 'lbPoints', 1, { guesserId: 'maya', points: 8, raceId: 'now' }),
    message('p2', 'lbPoints', 2, { guesserId: 'maya', points: 5, raceId: 'last' }),
    message('p3', 'lbPoints', 3, { guesserId: 'maya', points: 2, raceId: 'now' }),
    message('p4', 'lbPoints', 2, { guesserId: 'bob', points: 5 }, 'bats'),
  ];
  const breaks = [
    message('old', 'streakBreak', 73, { currentStreak: 9 }),
    message('b1', 'streakBreak', 5, { currentStreak: 4 }),
    message('b2', 'streakBreak', 2, { currentStreak: 7 }),
  ];
  expect(nextNews([...points, ...breaks], 'owls', goals, now)).toMatchObject({
    type: 'streak',
    lostStreak: 7,
    ids: ['b2', 'b1'],
  });
  expect(nextNews([...points, breaks[0]!], 'owls', goals, now)).toMatchObject({
    points: 15,
    racePoints: 8,
    questPoints: 8,
    guesserIds: ['maya'],
    drawings: 3,
  });
  expect(nextNews([], 'owls', goals, now)).toBeUndefined();
});

test.each([
  [['Maya'], 'Maya'],
  [['Maya', 'Theo'], 'Maya + 1 other'],
  [['Maya', 'Theo', 'Aiko'], 'Maya + 2 others'],
])('%j are shown as %s', (names, text) => expect(guessersText(names)).toBe(text));
