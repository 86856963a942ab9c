import { picture } from '../ui/pictures/picture';
import styles from './TappingHand.module.css';

/** A tapping hand that doesn't block taps on the element below. */
export function TappingHand() {
  return <img src={picture('ftue_hand')} alt="" className={styles.hand} />;
}
