import { useMemo } from 'react';
import { GroupAvatar } from '../../profile/GroupAvatar';
import { type Group, isGroupChatOpenFor } from '../../records/groups/Group';
import { GroupEditor } from '../../registry/contracts/GroupEditor';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';
import { SettingsAction, SettingsSheet, SettingsSwitch } from '../../ui/overlays/SettingsSheet';
import { showSheet } from '../../ui/overlays/showSheet';
import { showToast } from '../../ui/overlays/toasts';
import { useCloseAnd } from '../../ui/overlays/useClose';
import { askToExitGroup, askToReportGroup } from './groupActions';

/** Opens the player's own settings of a group, where the player can also leave or report it. */
export const showGroupSettings = (group: Group): void => void showSheet(<GroupSettings group={group} />);

function GroupSettings({ group: first }: { group: Group }) {
  const closeAnd = useCloseAnd();
  const groups = useMemo(() => service(GroupsService).groupStream(first.id), [first.id]);
  const group = useStream<Group | undefined>(groups, first) ?? first;
  return (
    <SettingsSheet face={<GroupAvatar groupId={group.id} size={76} />} subtitle={group.name}>
      <SettingsSwitch
        icon="icons/set_chat"
        title="Chat"
        text="Allow chat messages with player"
        isOn={isGroupChatOpenFor(group, service(OwnPlayer).playerId)}
        onChange={(isAllowed) => allowChat(group, isAllowed)}
      />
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

/** The switch shows the group's state, which changes at once and reverts if the request fails. */
async function allowChat({ id }: Group, isAllowed: boolean): Promise<void> {
  if (await service(GroupEditor).setGroupChatAllowed(id, isAllowed)) return;
  showToast('That could not be saved. Please try again.');
}
