import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import { showInsufficientCoins } from './showInsufficientCoins';

/** Takes the price from the player's coins. Returns false, says so and opens the shop if they aren't enough. */
export function payWithCoins(price: number, what: string): boolean {
  const isPaid = service(InventoryService).spendCoins(price, what) === 'success';
  if (!isPaid) void showInsufficientCoins();
  return isPaid;
}
