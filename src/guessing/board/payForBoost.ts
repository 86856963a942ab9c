import { type Boost, boosts } from '../../records/boosts';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import { showInsufficientCoins } from '../../ui/coins/showInsufficientCoins';
import { showFailed } from '../../ui/overlays/toasts';

/**
 * Takes one from the player's stock, else its price in coins. Ask first whether there is something to do, and
 * apply the boost only when this answers true. Else the player has been told why; `onBack` runs when they
 * return from the shop.
 */
export function payForBoost(boost: Boost, onBack?: () => void): boolean {
  const inventory = service(InventoryService);
  const isOwned = inventory.inventory.powerups[boost] >= 1;
  const result = isOwned ? inventory.spendBoost(boost) : inventory.spendCoins(boosts[boost].price, boost);
  if (result === 'success') return true;
  if (result === 'insufficientBalance') void showInsufficientCoins().then(onBack);
  else {
    showFailed();
    onBack?.();
  }
  return false;
}
