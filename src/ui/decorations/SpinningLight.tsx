import { picture } from '../pictures/picture';
import styles from './decorations.module.css';

/** Rays behind something that is celebrated. Lies in the middle of its parent. */
export function SpinningLight() {
  const rays = `url("${picture('ftue_reward_spin_light')}")`;
  return <div className={styles.light} style={{ maskImage: rays }} aria-hidden="true" />;
}
