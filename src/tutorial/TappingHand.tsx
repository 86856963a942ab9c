import { picture } from '../ui/pictures/picture';
import styles from './TappingHand.module.css';

/** Taps at what it lies over, and takes no touch from it. */
export function TappingHand() {
  return <img src={picture('ftue_hand')} alt="" className={styles.hand} />;
}
