import { type ReactNode, useMemo } from 'react';
import type { Group } from '../records/groups/Group';
import { Players } from '../registry/contracts/Players';
import { service } from '../registry/services';
import { openGroupInfo } from '../services/groups/groupNavigation';
import { useStream } from '../state/useBloc';
import { HeaderBackButton } from '../ui/buttons/HeaderBackButton';
import { SoundButton } from '../ui/buttons/SoundButton';
import { LongText } from '../ui/frame/LongText';
import { picture } from '../ui/pictures/picture';
import { GroupAvatar } from './GroupAvatar';
import styles from './GroupHeader.module.css';

interface GroupHeaderProps {
  /** As it stands now. */
  readonly group: Group;
  readonly onBack: () => unknown;
  /** By default the group's own page opens. */
  readonly onOpenInfo?: () => unknown;
  /** At the right end: the way to the chat, the player's coins. */
  readonly children?: ReactNode;
}

/** The way back, the group with its streak, and who is there, above every page of a group. */
export function GroupHeader({ group, onBack, onOpenInfo, children }: GroupHeaderProps) {
  return (
    <header className={styles.header}>
      <HeaderBackButton onTap={onBack} />
      <SoundButton className={styles.group} onTap={onOpenInfo ?? (() => openGroupInfo(group))}>
        <GroupAvatar groupId={group.id} size={40} />
        <span className={styles.who}>
          <span className={styles.name}>
            <LongText>{group.name}</LongText>
          </span>
          <span className={styles.state}>
            <img src={picture('groups/streak_icn')} alt="" />
            <span>
              Streak {group.currentStreak} | <OnlineCount group={group} /> Online
            </span>
          </span>
        </span>
      </SoundButton>
      {children}
    </header>
  );
}

function OnlineCount({ group }: { group: Group }) {
  // Followed anew only when somebody has come or gone.
  const members = group.memberIds.join(' ');
  const counts = useMemo(() => service(Players).onlineMemberCountStream(members.split(' ')), [members]);
  return useStream(counts, 0);
}
