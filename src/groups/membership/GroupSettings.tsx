import { useState } from 'react';
import { GroupAvatar } from '../../profile/GroupAvatar';
import { type Group, isGroupChatOpenFor } from '../../records/groups/Group';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { showToast } from '../../ui/overlays/toasts';
import { SheetRow, showGroupSheet } from './GroupSheet';
import styles from './GroupSheet.module.css';
import { askToExitGroup, askToReportGroup } from './groupActions';

/** The player's own settings of a group, and the ways out. */
export function showGroupSettings(group: Group): void {
  showGroupSheet({
    picture: <GroupAvatar groupId={group.id} size={76} />,
    title: 'Settings',
    children: (
      <>
        <ChatSwitch group={group} />
        <SheetRow label="Exit" detail="Exit the group" onTap={() => askToExitGroup(group)} />
        <SheetRow
          label="Report"
          detail="Report group to customer support"
          onTap={() => askToReportGroup(group)}
        />
      </>
    ),
  });
}

/** Moves at once, and back when the backend didn't take it. */
function ChatSwitch({ group }: { group: Group }) {
  const [isOpen, setOpen] = useState(() => isGroupChatOpenFor(group, service(OwnPlayer).playerId));
  const change = async (next: boolean) => {
    setOpen(next);
    if (await service(GroupsService).setGroupChatAllowed(group.id, next)) return;
    setOpen(!next);
    showToast('That could not be saved. Please try again.');
  };
  return (
    <label className={styles.switch}>
      <span>
        Chat
        <small>Allow chat messages with player</small>
      </span>
      <input
        type="checkbox"
        role="switch"
        aria-checked={isOpen}
        checked={isOpen}
        onChange={({ target }) => void change(target.checked)}
      />
    </label>
  );
}
