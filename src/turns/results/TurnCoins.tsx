import { useRef } from 'react';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import { CoinPill } from '../../ui/coins/CoinPill';
import { HeaderCoinBalance } from '../../ui/coins/HeaderCoinBalance';

/**
 * The player's coins above a turn. When the turn has ended they no longer change here: the result screen in front
 * counts the won coins.
 */
export function TurnCoins({ isOver }: { readonly isOver: boolean }) {
  const held = useRef<number>(undefined);
  if (!isOver) return <HeaderCoinBalance />;
  held.current ??= service(InventoryService).inventory.coins;
  return <CoinPill amount={held.current}>{held.current}</CoinPill>;
}
