import { smallPicture } from '../../ui/pictures/picture';
import styles from './rows.module.css';

/** Number of drawings guessed in a row. */
export function StreakChip({ streak }: { streak: number }) {
  return (
    <span className={styles.streak}>
      <img src={smallPicture('groups/streak_icn')} alt="Streak" />
      {streak}
    </span>
  );
}
