import type { Word } from '../../records/Word';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';

export interface WonCoins {
  /** The balance before. */
  readonly before: number;
  readonly won: number;
}

/** Credits what a guessed word is worth; answers what the result screen counts. */
export function earnWordCoins({ coinReward }: Word, source: 'guess' | 'playback'): WonCoins {
  const inventory = service(InventoryService);
  const before = Math.max(0, inventory.inventory.coins);
  const isEarned = inventory.earnCoins(coinReward, source) === 'success';
  return { before, won: isEarned ? coinReward : 0 };
}
