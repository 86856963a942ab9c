import type { WriteBatch } from '../../backend/Documents';
import type { Word } from '../../records/Word';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import type { WonCoins } from '../../ui/celebration/useCoinPrize';

/** Adds the coins for a guessed word to the write that ends the turn. Returns what the result screen counts. */
export function earnWordCoins(batch: WriteBatch, { coinReward }: Pick<Word, 'coinReward'>): WonCoins {
  const inventory = service(InventoryService);
  const before = Math.max(0, inventory.inventory.coins);
  return { before, won: inventory.earnCoinsIn(batch, coinReward) ? coinReward : 0 };
}
