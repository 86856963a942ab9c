import { picture } from '../ui/pictures/picture';
import styles from './rows.module.css';

/** Number of drawings guessed in a row. */
export function StreakChip({ streak }: { streak: number }) {
  return (
    <span className={styles.streak}>
      <img src={picture('groups/streak_icn')} alt="Streak" />
      {streak}
    </span>
  );
}
