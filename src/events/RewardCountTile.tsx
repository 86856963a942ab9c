import type { RewardItem } from '../records/RewardContents';
import { picture } from '../ui/pictures/picture';
import styles from './RewardCountTile.module.css';

/** One reward with its amount. */
export const RewardCountTile = ({ picture: icon, name, count }: RewardItem) => (
  <div className={styles.tile}>
    <img src={picture(icon)} alt={name} />
    <b>{count}</b>
  </div>
);
