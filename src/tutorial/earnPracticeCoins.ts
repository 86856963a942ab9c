import type { Word } from '../records/Word';
import { InventoryService } from '../registry/contracts/InventoryService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import type { WonCoins } from '../ui/celebration/useCoinPrize';
import { hasPractised, markPractised } from './hasPractised';

/** Pays for the practice word, but only once, since the practice game can be repeated. */
export function earnPracticeCoins({ coinReward }: Word): WonCoins {
  const inventory = service(InventoryService);
  const { playerId } = service(OwnPlayer);
  const before = Math.max(0, inventory.inventory.coins);
  if (hasPractised(playerId)) return { before, won: 0 };
  if (inventory.earnCoins(coinReward, 'ftue') !== 'success') return { before, won: 0 };
  markPractised(playerId);
  return { before, won: coinReward };
}
