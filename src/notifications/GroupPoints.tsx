import { picture } from '../ui/pictures/picture';
import styles from './InAppMessageCard.module.css';

export function GroupPoints({ points }: { points: number }) {
  return (
    <span className={styles.points}>
      <img src={picture('groups/group_points_icn')} alt="Points" />+{points}
    </span>
  );
}
