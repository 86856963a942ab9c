import { type ReactNode, useRef } from 'react';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import { CoinPill } from '../../ui/coins/CoinPill';

/**
 * For the header of a turn that has ended: the balance as it was then. What was won is counted on the result
 * screen, not behind it.
 */
export function useHeldCoins(isOver: boolean): ReactNode {
  const held = useRef<number>(undefined);
  if (!isOver) {
    held.current = undefined;
    return undefined;
  }
  held.current ??= service(InventoryService).inventory.coins;
  return <CoinPill amount={held.current}>{held.current}</CoinPill>;
}
