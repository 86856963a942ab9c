import { picture } from '../pictures/picture';
import styles from './decorations.module.css';

/** Turning rays behind something that is celebrated, centred in the parent. */
export function SpinningLight() {
  const rays = `url("${picture('ftue_reward_spin_light')}")`;
  return <div className={styles.light} style={{ maskImage: rays }} aria-hidden="true" />;
}
