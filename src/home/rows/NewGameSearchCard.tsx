import list from '../../groups/membership/list.module.css';
import { IconAvatar } from '../../profile/SpecialAvatars';
import styles from './rows.module.css';

/** Row of a random match that is still waiting for an opponent. */
export function NewGameSearchCard() {
  return (
    <div className={styles.row}>
      <IconAvatar size={50} color="#ececec" />
      <span className={styles.middle}>
        <span className={list.name}>New Game</span>
        <span className={styles.turn}>Finding you a match...</span>
      </span>
    </div>
  );
}
