import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import { showInsufficientCoins } from '../../ui/coins/showInsufficientCoins';
import { showToast } from '../../ui/overlays/toasts';
import { type PowerUp, powerUpPrices } from './powerUps';

/**
 * Takes one from the player's stock, else its price in coins. Ask first whether there is something to do, and
 * apply the power-up only when this answers true. Else the player has been told why; `onBack` runs when they
 * return from the shop.
 */
export function payForPowerUp(kind: PowerUp, onBack?: () => void): boolean {
  const inventory = service(InventoryService);
  const takeOne = {
    hint: () => inventory.useOneHint(),
    bullseye: () => inventory.useOneBullseye(),
    bomb: () => inventory.useOneBomb(),
  };
  const isOwned = inventory.inventory.powerups[kind] >= 1;
  const result = isOwned ? takeOne[kind]() : inventory.spendCoins(powerUpPrices[kind], kind);
  if (result === 'success') return true;
  if (result === 'insufficientBalance') void showInsufficientCoins().then(onBack);
  else {
    showToast('That did not work. Please try again.');
    onBack?.();
  }
  return false;
}
