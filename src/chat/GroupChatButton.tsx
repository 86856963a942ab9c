import { useMemo, useRef } from 'react';
import { EMPTY } from 'rxjs';
import { isGroupMember } from '../data/groups/membershipRules';
import { type Group, isGroupChatOpenFor } from '../records/groups/Group';
import { GroupChatService } from '../registry/contracts/GroupChatService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { service } from '../registry/services';
import { openGroupChat } from '../services/groups/groupNavigation';
import { useStream } from '../state/useBloc';
import { SoundButton } from '../ui/buttons/SoundButton';
import { useOnChange } from '../ui/motion/useOnChange';
import { useReplacement } from '../ui/motion/useReplacement';
import { appNavigator } from '../ui/navigation/Navigator';
import { picture } from '../ui/pictures/picture';
import { playSound } from '../ui/playSound';
import styles from './GroupChatButton.module.css';
import { CountBadge, UnreadBadge } from './UnreadBadge';

interface GroupProps {
  readonly group: Group;
}
interface GroupChatButtonProps extends GroupProps {
  /** By default opens the chat. */
  readonly onTap?: () => unknown;
}

/** Opens the group's chat. Shows the number of unread messages. At the group's home, new ones play a sound. */
export function GroupChatButton({ group, onTap = () => openGroupChat(group) }: GroupChatButtonProps) {
  const count = useStream<number | undefined>(useCounts(group), undefined);
  const badge = useRef<HTMLSpanElement>(null);
  const shown = useReplacement(badge, count);
  useOnChange(count, (now = 0, before) => {
    const isNew = before !== undefined && now > before;
    if (isNew && appNavigator.isOnTop('/groupHomeScreen')) playSound('audio/chat_notification.mp3');
  });
  return (
    <SoundButton className={styles.chat} onTap={onTap}>
      <img src={picture('groups/group_chat_icn')} alt="Group chat" />
      <CountBadge ref={badge} count={shown ?? 0} />
    </SoundButton>
  );
}

/** Number of unread messages, for the group's picture in a list. */
export const GroupUnreadBadge = ({ group }: GroupProps) => <UnreadBadge counts={useCounts(group)} />;

function useCounts(group: Group) {
  const chats = service(GroupChatService);
  const { playerId } = service(OwnPlayer);
  const isOpen = isGroupMember(group, playerId) && isGroupChatOpenFor(group, playerId);
  const id = isOpen ? group.id : '';
  return useMemo(() => (id ? chats.groupUnreadStream(id) : EMPTY), [chats, id]);
}
