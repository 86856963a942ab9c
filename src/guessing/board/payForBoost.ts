import { type Boost, boosts } from '../../records/boosts';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import { showInsufficientCoins } from '../../ui/coins/showInsufficientCoins';
import { showFailed } from '../../ui/overlays/toasts';

const isOwned = (boost: Boost) => service(InventoryService).inventory.powerups[boost] >= 1;

/** For a boost that is paid for later, when it is used. Who can't pay for it is told so now. */
export function canPayForBoost(boost: Boost): boolean {
  const canPay = isOwned(boost) || service(InventoryService).inventory.coins >= boosts[boost].price;
  if (!canPay) void showInsufficientCoins();
  return canPay;
}

/**
 * Takes one from the player's stock, else its price in coins. Ask first whether there is something to do, and
 * apply the boost only when this answers true. Else the player has been told why.
 */
export function payForBoost(boost: Boost): boolean {
  const inventory = service(InventoryService);
  const result = isOwned(boost)
    ? inventory.spendBoost(boost)
    : inventory.spendCoins(boosts[boost].price, boost);
  if (result === 'success') return true;
  if (result === 'insufficientBalance') void showInsufficientCoins();
  else showFailed();
  return false;
}
