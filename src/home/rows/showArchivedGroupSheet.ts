import type { Group } from '../../records/groups/Group';
import { GroupEditor } from '../../registry/contracts/GroupEditor';
import { service } from '../../registry/services';
import { openGroupHomeScreen } from '../../services/groups/groupNavigation';
import { showActionSheet } from '../../ui/overlays/ActionSheet';
import { showFailed } from '../../ui/overlays/toasts';

export async function setGroupArchived({ id }: Group, isArchived: boolean): Promise<void> {
  if (!(await service(GroupEditor).setGroupArchived(id, isArchived))) showFailed();
}

/** Lets the player unarchive or leave an archived group. */
export function showArchivedGroupSheet(group: Group): void {
  showActionSheet({
    title: 'Archive Games',
    actions: [
      {
        title: 'Unarchive',
        text: 'Resume playing with this group',
        onTap: () => {
          void setGroupArchived(group, false);
          openGroupHomeScreen(group);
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
