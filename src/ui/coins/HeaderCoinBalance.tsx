import { useMemo } from 'react';
import { emptyPlayerInventory } from '../../records/PlayerInventory';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';
import { SoundButton } from '../buttons/SoundButton';
import { CoinBalance, type CoinBalanceProps } from './CoinBalance';
import styles from './coins.module.css';
import { openShop } from './openShop';

interface HeaderCoinBalanceProps extends Omit<CoinBalanceProps, 'coins'> {
  /** A tap opens the shop. */
  readonly tappable?: boolean;
}

/** The player's coins in a header; nothing until they are known. */
export function HeaderCoinBalance({ tappable = true, ...balance }: HeaderCoinBalanceProps) {
  const inventory = useMemo(() => service(InventoryService), []);
  const { coins } = useStream(inventory.states, inventory.inventory);
  if (coins === emptyPlayerInventory.coins) return null;
  const view = <CoinBalance coins={coins} {...balance} />;
  if (!tappable) return view;
  return (
    <SoundButton label={`${coins} coins, open the shop`} className={styles.tap} onTap={() => openShop()}>
      {view}
    </SoundButton>
  );
}
