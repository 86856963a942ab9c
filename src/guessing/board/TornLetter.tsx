import { picture } from '../../ui/pictures/picture';
import styles from './TornLetter.module.css';

const scraps = [1, 2, 3, 4, 5];

/** The remains of a letter after a bomb: falling scraps, soot and smoke. */
export function TornLetter() {
  return (
    <span className={styles.torn} aria-hidden>
      <span className={styles.soot} />
      <img src={picture('bomb_smoke')} alt="" className={styles.smoke} />
      {scraps.map((scrap) => (
        <i key={scrap} />
      ))}
    </span>
  );
}
