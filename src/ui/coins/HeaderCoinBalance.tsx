import { emptyPlayerInventory } from '../../records/PlayerInventory';
import { SoundButton } from '../buttons/SoundButton';
import { pluralize } from '../text';
import { CoinBalance, type CoinBalanceProps } from './CoinBalance';
import styles from './coins.module.css';
import { openShop } from './openShop';
import { useInventory } from './useInventory';

interface HeaderCoinBalanceProps extends Omit<CoinBalanceProps, 'coins'> {
  /** False if a tap does nothing. */
  readonly tappable?: boolean;
  /** Opens the shop by default. */
  readonly onTap?: () => unknown;
}

/** The player's coins in a header. Renders nothing until they are loaded. */
export function HeaderCoinBalance({
  tappable = true,
  onTap = () => openShop(),
  ...balance
}: HeaderCoinBalanceProps) {
  const { coins } = useInventory();
  if (coins === emptyPlayerInventory.coins) return null;
  const view = <CoinBalance coins={coins} {...balance} />;
  if (!tappable) return view;
  return (
    <SoundButton
      label={`${coins} ${pluralize('coin', coins)}, open the shop`}
      className={styles.tap}
      onTap={onTap}
    >
      {view}
    </SoundButton>
  );
}
