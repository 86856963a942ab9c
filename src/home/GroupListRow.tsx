import { GroupUnreadBadge } from '../chat/GroupChatButton';
import list from '../groups/membership/list.module.css';
import { GroupAvatar } from '../profile/GroupAvatar';
import { PlayerName } from '../profile/PlayerName';
import type { Group } from '../records/groups/Group';
import type { GroupInvitation } from '../registry/contracts/GroupsService';
import { openGroupHomeScreen } from '../services/groups/groupNavigation';
import type { GroupTurn } from '../services/groups/groupTurns';
import { SoundButton } from '../ui/buttons/SoundButton';
import { LongText } from '../ui/frame/LongText';
import { picture } from '../ui/pictures/picture';
import { useToday } from '../ui/useToday';
import { formatLastActivity } from './formatLastActivity';
import styles from './rows.module.css';
import { StreakChip } from './StreakChip';

interface GroupListRowProps extends GroupTurn {
  readonly onOpen?: (group: Group) => void;
}

/** A group in home's lists. */
export function GroupListRow(props: GroupListRowProps) {
  const { group, turn, othersTurn, lastActivity, onOpen = openGroupHomeScreen } = props;
  return (
    <GroupRow
      group={group}
      time={lastActivity.toDate()}
      isMine={turn !== undefined}
      text={turn ? `Your turn to ${turn}` : `Their turn to ${othersTurn}`}
      badge={<GroupUnreadBadge group={group} />}
      onTap={() => onOpen(group)}
    />
  );
}

export function GroupInviteRow({ group, invite }: GroupInvitation) {
  const answer = async () => {
    const { answerGroupInvite } = await import('../groups/membership/groupInviteDialog');
    await answerGroupInvite(group);
  };
  return (
    <GroupRow
      group={group}
      time={invite.invitedAt.toDate()}
      isMine
      text={
        <>
          <PlayerName playerId={invite.invitedBy} /> invited you to join
        </>
      }
      onTap={answer}
    />
  );
}

interface GroupRowProps {
  readonly group: Group;
  readonly time: Date;
  readonly isMine: boolean;
  readonly text: React.ReactNode;
  /** Shown in the corner of the group's picture. */
  readonly badge?: React.ReactNode;
  readonly onTap: () => unknown;
}

function GroupRow({ group, time, isMine, text, badge, onTap }: GroupRowProps) {
  return (
    <div className={styles.row}>
      <span className={styles.face}>
        <GroupAvatar groupId={group.id} size={52} />
        {badge}
      </span>
      <SoundButton className={styles.open} onTap={onTap}>
        <span className={styles.middle}>
          <span className={`${list.name} ${styles.group}`}>
            <LongText>{group.name}</LongText>
            <img src={picture('groups/group_home2_icn')} alt="Group" />
          </span>
          <span className={styles.turn} data-mine={isMine || undefined}>
            {text}
          </span>
        </span>
        <span className={styles.right}>
          {formatLastActivity(time, useToday())}
          <StreakChip streak={group.currentStreak} />
        </span>
      </SoundButton>
    </div>
  );
}
