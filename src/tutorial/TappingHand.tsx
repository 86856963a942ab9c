import { picture } from '../ui/pictures/picture';
import styles from './TappingHand.module.css';

interface TappingHandProps {
  /** Distance from the top of the element that it taps. */
  readonly top?: string;
}

/** A tapping hand that doesn't block taps on the element below. */
export function TappingHand({ top = '45%' }: TappingHandProps) {
  return <img src={picture('ftue_hand')} alt="" className={styles.hand} style={{ top }} />;
}
