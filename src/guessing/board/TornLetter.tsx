import { picture } from '../../ui/pictures/picture';
import styles from './TornLetter.module.css';

const scraps = [1, 2, 3, 4, 5];

/** What a bomb leaves of a letter: scraps that fall, soot, and smoke above it. */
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
