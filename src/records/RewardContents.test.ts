import { expect, it } from 'vitest';
import { noPowerups } from './PowerupCounts';
import { readRewardContents, rewardGain, rewardItems } from './RewardContents';

it('shows and grants everything that a reward holds', () => {
  const colorPack = { drawings: 3, packName: 'Sweet Shop', colors: [0xff010203, 0xff040506] };
  const reward = readRewardContents({
    coin: 20,
    hint: 2,
    bullseye: 1,
    xp: 5,
    colorPack,
    badge: 'bdgPainter',
  });
  expect(rewardItems(reward).map(({ count, name }) => `${count} ${name}`)).toEqual([
    '20 coins',
    '2 hints',
    '1 bullseyes',
    '5 XP',
  ]);
  expect(rewardGain(reward)).toEqual({
    coins: 20,
    powerups: { ...noPowerups, hint: 2, bullseye: 1 },
    colors: colorPack.colors.map((color) => ({ color, count: 3 })),
    xp: 5,
    badges: ['bdgPainter'],
    titles: [],
  });
});
