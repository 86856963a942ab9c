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
  ['what is on', [quest('c'), quest('b', [true, 2])], 'c'],
  ['first the oldest reward', [quest('c'), quest('b', [false, 2]), quest('a', [false, 1])], 'a'],
  ['no reward past its time', [quest('c'), quest('b', [false, -1])], 'c'],
  ['nothing after the last one', [quest('b', [true, 1])], undefined],
])('home shows %s', (_, quests, shown) => {
  expect(goalToShow(quests, 'me', now)?.questId).toBe(shown);
});

test.each([
  ['its quest to the end', [quest('c'), quest('b', [true, 1])], quest('b'), 'b'],
  ['the next one when the goal was not reached', [quest('c'), lost('b')], quest('b'), 'c'],
  ['the first one that comes', [quest('c')], quest(''), 'c'],
  ['one that is older than the others', [quest('c')], quest('a', [false, 1]), 'a'],
])('a page shows %s', (_, quests, held, shown) => {
  expect(followGoal(quests, held).questId).toBe(shown);
});

test('a quest without a goal has no progress, and no bar is more than full', () => {
  expect(questProgress({ ...quest('a'), questScore: 5, goal: 0 })).toBe(0);
  expect(questProgress({ ...quest('a'), questScore: 50, goal: 20 })).toBe(1);
});

test.each([
  ['nothing of the first one', [quest('c')], []],
  ['an end', [quest('c'), quest('b', [false, 1]), quest('a', [true, 1])], ['complete b']],
  ['the next one after the reward', [quest('c'), quest('b', [true, 1])], ['complete b', 'new b']],
  ['no next one where there is none', [quest('b', [true, 1])], ['complete b']],
])('analytics learn %s', (_, quests, steps) => {
  const found = goalSteps(quests, 'me', now).map(([step, goal]) => `${step} ${goalIdOf(goal)}`);
  expect(found).toEqual(steps);
});
