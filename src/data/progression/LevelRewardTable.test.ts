import { expect, it } from 'vitest';
import { emptyReward } from '../../records/RewardContents';
import { LevelRewardTable } from './LevelRewardTable';

it('completes a level at its threshold, and none after the last one', () => {
  const table = new LevelRewardTable([10, 25].map((xp) => ({ xp, reward: emptyReward })));
  expect([24, 25, 90].map((xp) => table.completes(1, xp))).toEqual([false, true, true]);
  expect([table.completes(2, 1000), table.fraction(2, 0)]).toEqual([false, 1]);
  expect(new LevelRewardTable().completes(1, 0)).toBe(false);
});

it('refuses a table with a broken reward as a whole', () => {
  const reward = { coin: 5, bomb: 0, hint: 0, bullseye: 0 };
  const colorPack = { drawings: 3, packName: 'Sweets', colors: ['red'] };
  expect(LevelRewardTable.fromJson([{ xp: 5, reward }]).reward(0).coin).toBe(5);
  expect(() => LevelRewardTable.fromJson([{ xp: 5, reward: { ...reward, colorPack } }])).toThrow();
});
