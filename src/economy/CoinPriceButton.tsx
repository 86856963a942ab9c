import { candyStyle } from '../ui/buttons/candy';
import candy from '../ui/buttons/candy.module.css';
import { SoundButton } from '../ui/buttons/SoundButton';
import { picture } from '../ui/pictures/picture';
import styles from './price.module.css';

interface CoinPriceButtonProps {
  readonly price: number;
  /** The offered thing, for the accessible name. */
  readonly what: string;
  readonly onTap: () => unknown;
  readonly large?: boolean;
}

export function CoinPriceButton({ price, what, onTap, large = false }: CoinPriceButtonProps) {
  return (
    <SoundButton
      label={`Buy ${what} for ${price} coins`}
      onTap={onTap}
      className={`${candy.candy} ${large ? styles.large : styles.price}`}
      style={candyStyle('primary')}
    >
      {price}
      <img src={picture('shop_coin_icn')} alt="" />
    </SoundButton>
  );
}

/** Replaces the price after the purchase. */
export function AddedBadge() {
  return (
    <div className={styles.added}>
      <span>Added</span>
      <img src={picture('game_over_tick')} alt="" />
    </div>
  );
}
