import { type Boost, boosts } from '../../records/boosts';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import { payWithCoins } from '../../ui/coins/payWithCoins';
import { showInsufficientCoins } from '../../ui/coins/showInsufficientCoins';

const isOwned = (boost: Boost) => service(InventoryService).inventory.powerups[boost] >= 1;

/** For boosts that are paid for when they are used. Opens the shop if the player can't pay. */
export function canPayForBoost(boost: Boost): boolean {
  const canPay = isOwned(boost) || service(InventoryService).inventory.coins >= boosts[boost].price;
  if (!canPay) void showInsufficientCoins();
  return canPay;
}

/**
 * Takes one boost from the inventory, or its price in coins. Returns false, and tells the player why, if neither is
 * possible. Call it only when the boost has an effect.
 */
export const payForBoost = (boost: Boost): boolean =>
  isOwned(boost)
    ? service(InventoryService).spendBoost(boost) === 'success'
    : payWithCoins(boosts[boost].price, boost);
