import { picture } from '../../ui/pictures/picture';
import styles from './CoachHand.module.css';

/** Points down to the letters and taps, until the player does. */
export function CoachHand() {
  return <img src={picture('ftue_hand')} alt="" className={styles.hand} />;
}
