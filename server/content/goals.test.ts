import { expect, test } from 'vitest';
import { Timestamp } from '../../src/backend/Timestamp';
import type { Tier } from '../../src/records/enumerations';
import { defaultQuest, type Quest } from '../../src/records/groups/Quest';
import { questAfter, raceReward } from './goals';

const now = Timestamp.now();

test.each([
  ['the first of three', 1, 3, 60],
  ['the second of three', 2, 3, 45],
  ['the fourth of five', 4, 5, 20],
  ['the first of two', 1, 2, 35],
  ['the second of two', 2, 2, 20],
  ['a runner without a rival', 1, 1, 20],
])('a race pays %s', (_, rank, runners, coins) => {
  expect(raceReward(rank, runners, now).coins).toBe(coins);
});

test.each<[string, Tier, number, boolean, string]>([
  ['up after a win', 'bronze', 3, true, 'silver 1'],
  ['down after a loss', 'silver', 1, false, 'bronze 3'],
  ['no lower than the first', 'bronze', 1, false, 'bronze 1'],
  ['back to shorter quests after the highest level', 'platinum', 1, true, 'silver 1'],
])('quests go %s', (_, questTier, questSubTier, goalAchieved, next) => {
  const last = { ...defaultQuest(), questTier, questSubTier, result: { goalAchieved } } as Quest;
  const quest = questAfter(last, 'next', 5, now);
  expect(`${quest.questTier} ${quest.questSubTier}`).toBe(next);
});

test.each([
  ['after a win, the usual points', 250, 280],
  ['after a loss, no more than the group has reached', 125, 120],
  ['after days without a point, a few', 0, 30],
])('a quest asks for %s', (_, questScore, goal) => {
  const last = { ...questAfter(undefined, 'first', 5, now), questScore };
  const result = { goalAchieved: questScore >= last.goal, expired: questScore < last.goal };
  expect(questAfter({ ...last, result } as Quest, 'next', 5, now).goal).toBe(goal);
});
