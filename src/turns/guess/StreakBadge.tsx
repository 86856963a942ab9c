import { picture } from '../../ui/pictures/picture';
import { pluralize } from '../../ui/text';
import styles from './StreakBadge.module.css';

/** Shows the streak that the player loses by giving up. */
export function StreakBadge({ streak }: { readonly streak: number }) {
  return (
    <div className={styles.badge}>
      <div
        className={styles.page}
        style={{ backgroundImage: `url("${picture('pagepeel_10')}")` }}
        data-digits={Math.min(4, String(streak).length)}
      >
        <b>{streak}</b>
        <span>{pluralize('Game', streak)}</span>
      </div>
      <img src={picture('sad_pencil')} alt="" className={styles.pencil} />
    </div>
  );
}
