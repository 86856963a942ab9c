import { expect, test } from 'vitest';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { openPlayerScope } from '../registry/services';
import { Delivery } from '../rounds/Delivery';
import { MoveBackup } from './MoveBackup';
import { pendingMoveKeys } from './pendingMoveKeys';

test.each([
  ['outdated', 1],
  ['failed', 1],
  ['blocked', 0],
] as const)('a move that is %s is saved %i times for the next start', async (outcome, kept) => {
  openPlayerScope().register(OwnPlayer, { playerId: 'bo' } as OwnPlayer);
  const news: string[] = [];
  const delivery = new Delivery<string>({
    backup: new MoveBackup((drawingId) => ({
      type: 'drawing',
      drawingId,
      isNewGame: false,
      matchId: 'match',
      facts: { usedColors: [], suggestedColors: [], inspirationUsed: false, drawingNumber: 1 },
    })),
    store: async () => outcome,
    onStored: () => news.push('stored'),
    onFailed: (failure) => news.push(failure),
  });
  await delivery.send('drawing');
  expect(news).toEqual([outcome]);
  expect(pendingMoveKeys('bo')).toHaveLength(kept);
  delivery.takeBack();
  expect(pendingMoveKeys('bo')).toEqual([]);
});
