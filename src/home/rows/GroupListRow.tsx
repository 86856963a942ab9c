import { GroupUnreadBadge } from '../../chat/GroupChatButton';
import list from '../../groups/membership/list.module.css';
import { GroupAvatar, GroupPicture } from '../../profile/GroupAvatar';
import { PlayerName } from '../../profile/PlayerName';
import type { Group } from '../../records/groups/Group';
import { GroupLinks } from '../../registry/contracts/GroupLinks';
import { type GroupInvitation, GroupsService } from '../../registry/contracts/GroupsService';
import type { GroupTurn } from '../../registry/contracts/GroupTurns';
import { service } from '../../registry/services';
import { openGroupHomeScreen } from '../../services/groups/groupNavigation';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { LongText } from '../../ui/frame/LongText';
import { appNavigator } from '../../ui/navigation/Navigator';
import { picture } from '../../ui/pictures/picture';
import { playerColor } from '../../ui/playerColor';
import { useToday } from '../../ui/useToday';
import { formatLastActivity } from './formatLastActivity';
import type { KnownGroup } from './knownGroups';
import styles from './rows.module.css';
import { StreakChip } from './StreakChip';

interface GroupListRowProps extends GroupTurn {
  readonly onOpen?: (group: Group) => void;
}

export const groupTurnText = ({ turn, othersTurn }: GroupTurn): string =>
  turn ? `Your turn to ${turn}` : `Their turn to ${othersTurn}`;

/** A group in home's lists. */
export function GroupListRow(props: GroupListRowProps) {
  const { group, turn, lastActivity, onOpen = openGroupHomeScreen } = props;
  return (
    <GroupRow
      group={group}
      time={lastActivity.toDate()}
      isMine={turn !== undefined}
      text={groupTurnText(props)}
      face={
        <>
          <GroupFace group={group} />
          <GroupUnreadBadge group={group} />
        </>
      }
      onTap={() => onOpen(group)}
    />
  );
}

/** An invitation. Opens the group's home, where the player can look around before accepting or declining. */
export function GroupInviteRow({ group, invite }: GroupInvitation) {
  const open = async () => {
    const isHere = appNavigator.noteTop();
    const found = await service(GroupsService).getGroupCached(group.id);
    if (found) return isHere() && openGroupHomeScreen(found);
    const { groupDeletedNotice, showNotice } = await import('../../groups/membership/notices');
    if (isHere()) showNotice(groupDeletedNotice(group));
  };
  return (
    <GroupRow
      group={group}
      time={invite.invitedAt.toDate()}
      isMine
      text={<InvitedBy playerId={invite.invitedBy} />}
      face={<GroupFace group={group} />}
      onTap={open}
    />
  );
}

/** A group or an invitation as this phone showed it last, while the groups are being loaded. */
export function KnownGroupRow({ list, time, text, inviterId, ...group }: KnownGroup) {
  return (
    <GroupRow
      group={group}
      time={time.toDate()}
      isMine={list === 'yours'}
      text={inviterId === undefined ? text : <InvitedBy playerId={inviterId} />}
      face={<GroupPicture address="" color={playerColor(group.id)} size={faceSize} />}
      onTap={() => service(GroupLinks).openFromLink(group.id)}
    />
  );
}

const InvitedBy = ({ playerId }: { readonly playerId: string }) => (
  <>
    <PlayerName playerId={playerId} /> invited you to join
  </>
);

const faceSize = 52;
const GroupFace = ({ group }: { readonly group: Group }) => (
  <GroupAvatar groupId={group.id} size={faceSize} />
);

interface GroupRowProps {
  readonly group: Pick<Group, 'id' | 'name' | 'currentStreak'>;
  readonly time: Date;
  readonly isMine: boolean;
  readonly text: React.ReactNode;
  /** The group's picture and what is in its corner. */
  readonly face: React.ReactNode;
  readonly onTap: () => unknown;
}

function GroupRow({ group, time, isMine, text, face, onTap }: GroupRowProps) {
  return (
    <SoundButton className={styles.row} onTap={onTap}>
      <span className={styles.face}>{face}</span>
      <span className={styles.open}>
        <span className={styles.middle}>
          <span className={`${list.name} ${styles.group}`}>
            <LongText>{group.name}</LongText>
            <img src={picture('groups/group_home2_icn')} alt="Group" />
          </span>
          <span className={styles.turn} data-mine={isMine || undefined}>
            <LongText>{text}</LongText>
          </span>
        </span>
        <span className={styles.right}>
          <LongText>{formatLastActivity(time, useToday())}</LongText>
          <StreakChip streak={group.currentStreak} />
        </span>
      </span>
    </SoundButton>
  );
}
