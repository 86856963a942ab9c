import type { Word } from '../../records/Word';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import type { WonCoins } from '../../ui/celebration/useCoinPrize';

/** Adds the coins for a guessed word. Returns what the result screen counts. */
export function earnWordCoins({ coinReward }: Word, source: 'guess' | 'playback'): WonCoins {
  const inventory = service(InventoryService);
  const before = Math.max(0, inventory.inventory.coins);
  const isEarned = inventory.earnCoins(coinReward, source) === 'success';
  return { before, won: isEarned ? coinReward : 0 };
}
