import { expect, it } from 'vitest';
import { Timestamp } from '../../backend/Timestamp';
import { purseOf } from '../../records/RewardContents';
import { paidContentsOf } from './groupRewards';

it('pays each colour with its own number of drawings', () => {
  const colors = [3, 5].map((drawings) => ({ name: 'Gold', code: drawings, drawings }));
  const reward = { coins: 15, colors, xp: undefined, powerups: undefined, expireAt: Timestamp.now() };
  expect(purseOf([paidContentsOf(reward)])).toMatchObject({
    coins: 15,
    colors: [
      { color: 3, count: 3 },
      { color: 5, count: 5 },
    ],
  });
});
