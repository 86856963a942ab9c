import { picture } from '../../ui/pictures/picture';
import styles from './CoachHand.module.css';

/** A hand that points at the letters until the player taps. */
export function CoachHand() {
  return <img src={picture('ftue_hand')} alt="" className={styles.hand} />;
}
