import { useRef, useState } from 'react';
import { ChatView } from '../../chat/ChatView';
import { ClosedChat } from '../../chat/ClosedChat';
import { GroupHeader } from '../../profile/GroupHeader';
import { type Group, isGroupChatOpenFor } from '../../records/groups/Group';
import { UiScreen } from '../../records/tracking';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { service } from '../../registry/services';
import { trackViewGroupScreen } from '../../services/groups/trackViewGroupScreen';
import { GroupBackground } from '../../ui/frame/ScreenBackground';
import { appNavigator, type PageProps } from '../../ui/navigation/Navigator';
import { useBackHandler, useHolder } from '../../ui/navigation/pageHooks';
import { showGroupSettings } from '../membership/GroupSettings';
import { useGroup } from '../membership/useGroup';
import { createGroupChat } from './createGroupChat';
import styles from './GroupChatPage.module.css';
import { GroupOfChat } from './GroupOfChat';
import { MemberColors } from './MemberColors';

/** The group's chat and its game updates. */
export default function GroupChatPage({ args: [first] }: PageProps<'/groupChatScreen'>) {
  const group = useGroup(first);
  const isOpen = isGroupChatOpenFor(group, service(OwnPlayer).playerId);
  useBackHandler(() => {
    trackViewGroupScreen(group, UiScreen.groupChat, UiScreen.groupHome);
    return false;
  });
  return (
    <GroupBackground className={styles.page}>
      <h1 data-only-heard>Chat of {group.name}</h1>
      <GroupHeader group={group} onBack={() => appNavigator.back()} />
      {isOpen ? (
        <OpenGroupChat group={group} />
      ) : (
        <ClosedChat
          onTap={() => showGroupSettings(group)}
          reason={'You have muted chat messages for this group.\nYou can enable it again from group settings'}
        />
      )}
    </GroupBackground>
  );
}

function OpenGroupChat({ group }: { readonly group: Group }) {
  const latest = useRef(group);
  latest.current = group;
  const chat = useHolder(() => createGroupChat(group.id, () => latest.current));
  const [colors] = useState(
    () => new MemberColors(service(PreferenceStore), group.id, service(OwnPlayer).playerId),
  );
  return (
    <GroupOfChat value={group}>
      <ChatView chat={chat} colorOf={(playerId) => colors.of(playerId)} />
    </GroupOfChat>
  );
}
