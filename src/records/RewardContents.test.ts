import { expect, it } from 'vitest';
import { noPowerups } from './PowerupCounts';
import {
  emptyReward,
  levelPrizeShape,
  purseOf,
  type RewardContents,
  readRewardContents,
  rewardContentsToJson,
  rewardItems,
} from './RewardContents';

it('shows and grants everything that a reward holds', () => {
  const colorPack = { drawings: 3, packName: 'Sweet Shop', colors: [0xff010203, 0xff040506] };
  const reward = levelPrizeShape.read({
    coin: 20,
    hint: 2,
    bullseye: 1,
    xp: 5,
    colorPack,
  });
  expect(rewardItems(reward).map(({ count, name }) => `${count} ${name}`)).toEqual([
    '20 coins',
    '2 hints',
    '1 bullseyes',
    '5 XP',
  ]);
  expect(purseOf([reward, { ...emptyReward, coin: 5 }])).toEqual({
    coins: 25,
    powerups: { ...noPowerups, hint: 2, bullseye: 1 },
    colors: colorPack.colors.map((color) => ({ color, count: 3 })),
  });
});

it('drops badges and titles, which only levels can give', () => {
  // @ts-expect-error: badges and titles come with levels alone.
  const prize: RewardContents = { ...emptyReward, badge: 'bdgPainter' };
  expect(readRewardContents(rewardContentsToJson(prize)).badge).toBeUndefined();
});
