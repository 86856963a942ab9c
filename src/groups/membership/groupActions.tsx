import { GroupAvatar } from '../../profile/GroupAvatar';
import type { Group } from '../../records/groups/Group';
import { GroupEditor } from '../../registry/contracts/GroupEditor';
import { GroupMembership } from '../../registry/contracts/GroupMembership';
import { service } from '../../registry/services';
import { HomeTab, returnHome } from '../../services/home/homeNavigation';
import { requestWithSpinner } from '../../ui/loading/requestWithSpinner';
import { appNavigator } from '../../ui/navigation/Navigator';
import { ask } from '../../ui/overlays/ask';
import { showFailed, showToast, violetToast } from '../../ui/overlays/toasts';
import { isolateName } from '../../ui/text';

const avatarOf = ({ id }: Group) => <GroupAvatar groupId={id} size={84} />;

/** Leaves or deletes a group, then opens home. After a failure the player stays on the page and sees an error. */
async function end(
  how: 'leave' | 'delete',
  { id }: Group,
  action: (groupId: string) => Promise<boolean>,
): Promise<void> {
  const isHere = appNavigator.noteTop();
  const isDone = await requestWithSpinner({
    name: `${how} ${id}`,
    message: 'Please wait...',
    send: () => action(id),
    onResult: (isEnded) => {
      if (!isEnded) showFailed();
      return isEnded;
    },
  });
  // After a timeout (undefined) the player goes home as well, where the group is listed until the request succeeds.
  if (isDone !== false && isHere()) returnHome(HomeTab.groups);
}

export async function askToReportGroup(group: Group): Promise<void> {
  const question = {
    picture: avatarOf(group),
    title: 'Report Group',
    message: "This action will report this group, it's players & chat to customer support for further action",
  };
  if (!(await ask(question))) return;
  await requestWithSpinner({
    name: `report ${group.id}`,
    message: 'Please wait...',
    send: () => service(GroupEditor).reportGroup(group),
    onResult: (isReported) =>
      showToast(
        isReported ? 'This group has been reported!' : 'The report could not be sent. Please try again.',
        violetToast,
      ),
  });
}

export async function askToExitGroup(group: Group): Promise<void> {
  const question = {
    picture: avatarOf(group),
    title: 'Exit Group?',
    message: `Are you sure you want to leave the group, "${isolateName(group.name)}"?`,
    isHarmful: true,
  };
  if (await ask(question)) await end('leave', group, (id) => service(GroupMembership).leaveOrDeleteGroup(id));
}

export async function askToDeleteGroup(group: Group): Promise<void> {
  const question = {
    picture: avatarOf(group),
    title: 'Delete Group?',
    message: `Are you sure you want to delete the group, "${isolateName(group.name)}"?`,
    isHarmful: true,
  };
  if (await ask(question)) await end('delete', group, (id) => service(GroupEditor).deleteGroup(id));
}
