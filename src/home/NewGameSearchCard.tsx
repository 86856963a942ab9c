import { IconAvatar } from '../profile/SpecialAvatars';
import styles from './rows.module.css';

/** A wish for a random opponent that still waits. */
export function NewGameSearchCard() {
  return (
    <div className={styles.row}>
      <IconAvatar size={50} />
      <span className={styles.middle}>
        <span className={styles.name}>New Game</span>
        <span className={styles.turn}>Finding you a match...</span>
      </span>
    </div>
  );
}
