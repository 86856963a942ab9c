import type { ReactNode, Ref } from 'react';
import { picture } from '../pictures/picture';
import styles from './coins.module.css';

interface CoinPillProps {
  /** Determines the text size: long numbers get a smaller one. */
  readonly amount: number;
  readonly children: ReactNode;
  readonly background?: string;
  /** The coin's image, as a target for flying coins. */
  readonly coin?: Ref<HTMLImageElement>;
  readonly ref?: Ref<HTMLSpanElement>;
}

export function CoinPill({ amount, children, background = '#000', coin, ref }: CoinPillProps) {
  const size = Math.max(11, 16 - Math.max(0, String(amount).length - 4) * 2);
  return (
    <span ref={ref} className={styles.pill} style={{ background }}>
      <img ref={coin} className={styles.coin} src={picture('coin_icn')} alt="" />
      <span style={{ fontSize: `calc(${size} * var(--u))` }}>{children}</span>
      <img className={styles.plus} src={picture('coin_plus')} alt="" />
    </span>
  );
}
