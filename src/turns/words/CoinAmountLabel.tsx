import { picture } from '../../ui/pictures/picture';
import styles from './words.module.css';

interface CoinAmountLabelProps {
  readonly amount: number;
  /** On a blue button. */
  readonly dark?: boolean;
}

export function CoinAmountLabel({ amount, dark }: CoinAmountLabelProps) {
  return (
    <span className={styles.amount} data-dark={dark || undefined}>
      {amount}
      <img src={picture('coin_icn')} alt="coins" />
    </span>
  );
}
