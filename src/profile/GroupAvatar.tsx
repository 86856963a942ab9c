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
  /** Width and height in design pixels. */
  readonly size: number;
}

/** A group's photo, or a picture of heads on the group's colour. */
export function GroupAvatar({ groupId, size }: GroupAvatarProps) {
  const groups = service(GroupsService);
  const addresses = useMemo(() => groups.groupPhotoStream(groupId), [groups, groupId]);
  return <GroupPicture address={useStream(addresses, '')} color={playerColor(groupId)} size={size} />;
}

interface GroupPictureProps {
  /** Empty if there is no photo. */
  readonly address: string;
  readonly color: string;
  readonly size: number;
}

/** A group's picture from its address. Also works for a group that isn't stored yet. */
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
