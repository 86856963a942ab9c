import type { ReactNode } from 'react';
import { maxGroups } from '../../data/groups/groupLimits';
import type { JoinRefusal } from '../../data/groups/membershipRules';
import { GroupAvatar } from '../../profile/GroupAvatar';
import { PlayerPhoto } from '../../profile/PlayerPhoto';
import type { GroupType } from '../../records/enumerations';
import type { Group } from '../../records/groups/Group';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { showGroupLevelLockPopup } from '../../services/groups/showGroupLevelLock';
import { AppPopup } from '../../ui/overlays/AppPopup';
import type { Overlay } from '../../ui/overlays/overlays';
import { showPopup } from '../../ui/overlays/showPopup';
import { type PictureName, picture } from '../../ui/pictures/picture';
import { ellipsize } from '../../ui/text';
import styles from './notices.module.css';

export interface Notice {
  readonly picture: ReactNode;
  readonly title: string;
  readonly message: ReactNode;
  readonly onClose?: () => unknown;
  /** With 'stay', Back doesn't close the popup. */
  readonly back?: 'stay';
}

/** Shows a popup with one button, for something that isn't possible. */
export function showNotice({ picture: top, title, message, onClose, back }: Notice): Overlay {
  return showPopup(
    <AppPopup
      topView={top}
      title={title}
      message={message}
      buttonLabel="OKAY"
      buttonWidth={260}
      height={240}
      onButton={onClose}
    />,
    { back },
  );
}

/** A picture of a group or player with a small icon in its corner. */
export function Marked({ by, children }: { by: PictureName; children: ReactNode }) {
  return (
    <span className={styles.marked}>
      {children}
      <img src={picture(by)} alt="" />
    </span>
  );
}

export const groupDeletedNotice = ({ id, name }: Pick<Group, 'id' | 'name'>): Notice => ({
  picture: (
    <Marked by="delete_noti_icn">
      <GroupAvatar groupId={id} size={84} />
    </Marked>
  ),
  title: 'Group Deleted',
  message: `${name || 'The group'} has been deleted by the owner`,
});

const ownLevel = (): number => service(OwnPlayer).currentPlayer.user.level ?? 0;

const limitNotice = (type: GroupType): Notice => ({
  picture: <img className={styles.sign} src={picture('popup_error')} alt="" />,
  title: 'Limit Reached',
  message: `You cannot be part of more than ${maxGroups(type, ownLevel())} ${type} groups at a time`,
});

export const showGroupLimitPopup = (type: GroupType, onClose?: () => unknown): Overlay =>
  showNotice({ ...limitNotice(type), onClose });

/** Shows why a player can't join a group. */
export function showJoinRefusal(refusal: JoinRefusal, group: Group, onClose?: () => unknown): void {
  if (refusal === 'locked') showGroupLevelLockPopup('join', group.name);
  else showNotice({ ...refusalNotice(refusal, group), onClose });
}

function refusalNotice(refusal: Exclude<JoinRefusal, 'locked'>, group: Group): Notice {
  const { name } = group;
  const avatar = <GroupAvatar groupId={group.id} size={84} />;
  switch (refusal) {
    case 'gone':
      return groupDeletedNotice(group);
    case 'kicked':
      return {
        picture: (
          <Marked by="popup_remove_player">
            <PlayerPhoto playerId={service(OwnPlayer).playerId} size={84} />
          </Marked>
        ),
        title: 'You were kicked out',
        message: (
          <>
            ask the owner or moderator to add you back to <b>{name}</b>
          </>
        ),
      };
    case 'level':
      return {
        picture: avatar,
        title: 'Minimum Level',
        message: `Players below Level ${group.minLevelToJoin} cannot join ${ellipsize(name, 10)}`,
      };
    case 'full':
      return {
        picture: avatar,
        title: 'Group is Full',
        message: (
          <>
            You can't join the group <b>{name}</b>
          </>
        ),
      };
    case 'limit':
      return limitNotice(group.type);
  }
}
