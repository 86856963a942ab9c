import { expect, test } from 'vitest';
import { Timestamp } from '../../backend/Timestamp';
import { defaultQuest, type Quest } from '../../records/groups/Quest';
import { followGoal, goalIdOf, goalSteps, goalToShow, questProgress } from './goalRules';

const now = Date.UTC(2031, 0, 10);
const day = 24 * 3_600_000;

/** `reward` tells whether it was collected, and how many days are left to collect it. */
function quest(questId: string, reward?: readonly [isCollected: boolean, days: number]): Quest {
  const result = reward && {
    goalAchieved: true,
    expired: false,
    nextQuestId: undefined,
    nextQuestTier: undefined,
    canvasReward: undefined,
    playerReward: {
      powerups: undefined,
      colors: undefined,
      xp: undefined,
      coins: 15,
      expireAt: Timestamp.fromMillis(now + reward[1] * day),
    },
    rewardedPlayers: { me: reward[0] },
  };
  return { ...defaultQuest(), questId, isActive: !result, result };
}
const lost = (questId: string): Quest => {
  const ended = quest(questId, [true, 1]);
  return { ...ended, result: { ...ended.result!, goalAchieved: false, expired: true, rewardedPlayers: {} } };
};

test.each([
  ['the current quest', [quest('c'), quest('b', [true, 2])], 'c'],
  ['first the oldest reward', [quest('c'), quest('b', [false, 2]), quest('a', [false, 1])], 'a'],
  ['no expired reward', [quest('c'), quest('b', [false, -1])], 'c'],
  ['nothing after the last one', [quest('b', [true, 1])], undefined],
])('home shows %s', (_, quests, shown) => {
  expect(goalToShow(quests, 'me', now)?.questId).toBe(shown);
});

test.each([
  ['its own quest, even after the end', [quest('c'), quest('b', [true, 1])], quest('b'), 'b'],
  ["the next quest if the goal wasn't reached", [quest('c'), lost('b')], quest('b'), 'c'],
  ['no quest after a lost one that was the last', [lost('a')], quest('a'), ''],
  ['the first quest that starts', [quest('c')], quest(''), 'c'],
  ['a quest that is older than the loaded ones', [quest('c')], quest('a', [false, 1]), 'a'],
])('a page shows %s', (_, quests, held, shown) => {
  expect(followGoal(quests, held).questId).toBe(shown);
});

test('a quest without a goal has no progress, and no bar is more than full', () => {
  expect(questProgress({ ...quest('a'), questScore: 5, goal: 0 })).toBe(0);
  expect(questProgress({ ...quest('a'), questScore: 50, goal: 20 })).toBe(1);
});

test.each([
  ['nothing about the first quest', [quest('c')], []],
  ['the end of a quest', [quest('c'), quest('b', [false, 1]), quest('a', [true, 1])], ['complete b']],
  [
    'the next quest once the reward is collected',
    [quest('c'), quest('b', [true, 1])],
    ['complete b', 'new b'],
  ],
  ['no next quest if there is none', [quest('b', [true, 1])], ['complete b']],
])('analytics learn %s', (_, quests, steps) => {
  const found = goalSteps(quests, 'me', now).map(([step, goal]) => `${step} ${goalIdOf(goal)}`);
  expect(found).toEqual(steps);
});
