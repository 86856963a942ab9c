import type { Group } from '../../records/groups/Group';
import { GroupEditor } from '../../registry/contracts/GroupEditor';
import { service } from '../../registry/services';
import { openGroupHomeScreen } from '../../services/groups/groupNavigation';
import { appNavigator } from '../../ui/navigation/Navigator';
import { showActionSheet } from '../../ui/overlays/ActionSheet';
import { showFailed } from '../../ui/overlays/toasts';

export async function setGroupArchived(group: Group, isArchived: boolean): Promise<boolean> {
  const isDone = await service(GroupEditor).setGroupArchived(group.id, isArchived);
  if (!isDone) showFailed();
  return isDone;
}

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
          if ((await setGroupArchived(group, false)) && isHere()) openGroupHomeScreen(group);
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
