import { GroupAvatar } from '../../../profile/GroupAvatar';
import { picture } from '../../../ui/pictures/picture';
import styles from './badges.module.css';

interface GiveUpPointsBadgeProps {
  readonly groupId: string;
  readonly points: number;
}

/** Shows the points that giving up costs, with the group's picture. */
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
