import { picture } from '../../ui/pictures/picture';
import styles from './words.module.css';

interface AmountLabelProps {
  readonly amount: number;
  /** Groups earn points, players coins. */
  readonly of?: 'coins' | 'points';
  /** For blue buttons. */
  readonly dark?: boolean;
}

export function AmountLabel({ amount, of = 'coins', dark }: AmountLabelProps) {
  return (
    <span className={styles.amount} data-of={of} data-dark={dark || undefined}>
      {amount}
      <img src={picture(of === 'coins' ? 'coin_icn' : 'groups/group_points_icn')} alt={of} />
    </span>
  );
}
