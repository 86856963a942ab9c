import type { Word } from '../records/Word';
import { InventoryService } from '../registry/contracts/InventoryService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { service } from '../registry/services';
import type { WonCoins } from '../ui/celebration/useCoinPrize';

/** The player whose practice word was paid last on this device. */
const paidKey = '_keyPracticePaidTo';

/** Pays for the practice word, once: the practice game can be begun again and again. */
export function earnPracticeCoins({ coinReward }: Word): WonCoins {
  const inventory = service(InventoryService);
  const preferences = service(PreferenceStore);
  const { playerId } = service(OwnPlayer);
  const before = Math.max(0, inventory.inventory.coins);
  if (preferences.readPreferenceString(paidKey) === playerId) return { before, won: 0 };
  if (inventory.earnCoins(coinReward, 'ftue') !== 'success') return { before, won: 0 };
  void preferences.setStringPreference(paidKey, playerId);
  return { before, won: coinReward };
}
