import { type ReactNode, useMemo, useRef } from 'react';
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
  /** The current state of the group, not the one from when the page opened. */
  readonly group: Group;
  readonly onBack: () => unknown;
  /** By default opens the group's own page. */
  readonly onOpenInfo?: () => unknown;
  /** Shown at the right end, such as the chat button or the player's coins. */
  readonly children?: ReactNode;
}

/** Header of all pages of a group: back button, name, streak, and how many members are online. */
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
  // A text, so that the stream is only replaced when the members change.
  const members = group.memberIds.join(' ');
  const counts = useMemo(() => service(Players).onlineMemberCountStream(members.split(' ')), [members]);
  // The last count stays until the presence of new members is known.
  const count = useRef(0);
  count.current = useStream(counts, count.current);
  return count.current;
}
