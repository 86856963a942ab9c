import { useState } from 'react';
import { GroupAvatar } from '../../profile/GroupAvatar';
import { type Group, isGroupChatOpenFor } from '../../records/groups/Group';
import { GroupEditor } from '../../registry/contracts/GroupEditor';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { SettingsAction, SettingsSheet, SettingsSwitch } from '../../ui/overlays/SettingsSheet';
import { showSheet } from '../../ui/overlays/showSheet';
import { showToast } from '../../ui/overlays/toasts';
import { useCloseAnd } from '../../ui/overlays/useClose';
import { askToExitGroup, askToReportGroup } from './groupActions';

/** Opens the player's own settings of a group, where the player can also leave or report it. */
export const showGroupSettings = (group: Group): void => void showSheet(<GroupSettings group={group} />);

function GroupSettings({ group }: { group: Group }) {
  const closeAnd = useCloseAnd();
  return (
    <SettingsSheet face={<GroupAvatar groupId={group.id} size={76} />} subtitle={group.name}>
      <ChatSwitch group={group} />
      <SettingsAction
        icon="icons/set_exit"
        title="Exit"
        text="Exit the group"
        onTap={closeAnd(() => askToExitGroup(group))}
      />
      <SettingsAction
        icon="icons/set_report"
        title="Report"
        text="Report group to customer support"
        onTap={closeAnd(() => askToReportGroup(group))}
      />
    </SettingsSheet>
  );
}

/** Changes at once and reverts if the request fails. */
function ChatSwitch({ group }: { group: Group }) {
  const [isOpen, setOpen] = useState(() => isGroupChatOpenFor(group, service(OwnPlayer).playerId));
  const change = async (next: boolean) => {
    setOpen(next);
    if (await service(GroupEditor).setGroupChatAllowed(group.id, next)) return;
    setOpen(!next);
    showToast('That could not be saved. Please try again.');
  };
  return (
    <SettingsSwitch
      icon="icons/set_chat"
      title="Chat"
      text="Allow chat messages with player"
      isOn={isOpen}
      onChange={(next) => void change(next)}
    />
  );
}
