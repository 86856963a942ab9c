import type { Group } from '../../records/groups/Group';
import { GroupEditor } from '../../registry/contracts/GroupEditor';
import { service } from '../../registry/services';
import { openGroupHomeScreen } from '../../services/groups/groupNavigation';
import { appNavigator } from '../../ui/navigation/Navigator';
import { showActionSheet } from '../../ui/overlays/ActionSheet';
import { showFailed } from '../../ui/overlays/toasts';
import { archiveIcon, settingsIcon } from './LineIcon';
import type { RowAction } from './RowActions';

async function setArchived(group: Group, isArchived: boolean): Promise<boolean> {
  const isDone = await service(GroupEditor).setGroupArchived(group.id, isArchived);
  if (!isDone) showFailed();
  return isDone;
}

/** Returns the actions behind a group's row. */
export const groupActions = (group: Group): readonly RowAction[] => [
  {
    label: 'Settings',
    color: '#3e42b5',
    icon: settingsIcon,
    onTap: async () => (await import('../../groups/membership/GroupSettings')).showGroupSettings(group),
  },
  { label: 'Archive', color: 'var(--sky)', icon: archiveIcon, onTap: () => setArchived(group, true) },
];

/** Lets the player unarchive or leave an archived group. */
export function showArchivedGroupSheet(group: Group): void {
  showActionSheet({
    title: 'Archive Games',
    actions: [
      {
        title: 'Unarchive',
        text: 'Resume playing with this group',
        onTap: async () => {
          const isHere = appNavigator.noteTop();
          if ((await setArchived(group, false)) && isHere()) openGroupHomeScreen(group);
        },
      },
      {
        title: 'Delete',
        text: 'You will leave this group',
        isFinal: true,
        onTap: async () => (await import('../../groups/membership/groupActions')).askToExitGroup(group),
      },
    ],
  });
}
