import { useMemo } from 'react';
import { GroupsService } from '../registry/contracts/GroupsService';
import { service } from '../registry/services';
import { useStream } from '../state/useBloc';
import { picture } from '../ui/pictures/picture';
import { playerColor } from '../ui/playerColor';
import styles from './GroupAvatar.module.css';
import { sideStyle } from './PlaceholderAvatar';
import { Photo } from './PlayerPhoto';

interface GroupAvatarProps {
  readonly groupId: string;
  /** The side in design pixels. */
  readonly size: number;
}

/** A group's photo, or heads on a colour of its own. */
export function GroupAvatar({ groupId, size }: GroupAvatarProps) {
  const groups = service(GroupsService);
  const addresses = useMemo(() => groups.groupPhotoStream(groupId), [groups, groupId]);
  return <GroupPicture address={useStream(addresses, '')} color={playerColor(groupId)} size={size} />;
}

interface GroupPictureProps {
  /** "" for none. */
  readonly address: string;
  readonly color: string;
  readonly size: number;
}

/** The same for a group that isn't stored yet. */
export function GroupPicture({ address, color, size }: GroupPictureProps) {
  return (
    <span
      className={styles.group}
      style={sideStyle(size, { background: color })}
      data-photo={address !== '' || undefined}
    >
      {address ? (
        <Photo key={address} address={address} />
      ) : (
        <img className={styles.heads} src={picture('groups/group_avatar_img')} alt="" />
      )}
    </span>
  );
}
