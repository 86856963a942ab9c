import { picture } from '../pictures/picture';
import styles from './coins.module.css';

/** The price at the right end of a wide button. */
export const PriceTag = ({ coins }: { readonly coins: number }) => (
  <span className={styles.price}>
    {coins}
    <img src={picture('coin_icn')} alt="coins" />
  </span>
);
