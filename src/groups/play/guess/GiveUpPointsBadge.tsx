import { GroupAvatar } from '../../../profile/GroupAvatar';
import { picture } from '../../../ui/pictures/picture';
import styles from './badges.module.css';

interface GiveUpPointsBadgeProps {
  readonly groupId: string;
  readonly points: number;
}

/** What giving up costs, and in which group. */
export function GiveUpPointsBadge({ groupId, points }: GiveUpPointsBadgeProps) {
  return (
    <div className={styles.price}>
      <GroupAvatar groupId={groupId} size={85} />
      <span>
        <img src={picture('groups/group_points_icn')} alt="Points" />-{points}
      </span>
    </div>
  );
}
