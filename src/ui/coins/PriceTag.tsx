import { picture } from '../pictures/picture';
import styles from './coins.module.css';

/** What a wide button costs, at its right end. */
export const PriceTag = ({ coins }: { readonly coins: number }) => (
  <span className={styles.price}>
    {coins}
    <img src={picture('coin_icn')} alt="coins" />
  </span>
);
