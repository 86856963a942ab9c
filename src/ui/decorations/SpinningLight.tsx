import { picture } from '../pictures/picture';
import styles from './decorations.module.css';

/** Rays behind something that is celebrated. Lies in the middle of its parent. */
export function SpinningLight() {
  return <img className={styles.light} src={picture('ftue_reward_spin_light')} alt="" />;
}
