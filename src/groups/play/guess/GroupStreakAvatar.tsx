import { GroupAvatar } from '../../../profile/GroupAvatar';
import { picture } from '../../../ui/pictures/picture';
import styles from './badges.module.css';

/** A group's picture with the streak icon. */
export function GroupStreakAvatar({ groupId }: { readonly groupId: string }) {
  return (
    <div className={styles.streak}>
      <GroupAvatar groupId={groupId} size={95} />
      <img src={picture('groups/streak_icn')} alt="" />
    </div>
  );
}
