import { GroupAvatar } from '../../profile/GroupAvatar';
import type { Group } from '../../records/groups/Group';
import { TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { GroupMembership } from '../../registry/contracts/GroupMembership';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { service } from '../../registry/services';
import { HomeTab, returnHome } from '../../services/home/homeNavigation';
import { requestWithSpinner } from '../../ui/loading/requestWithSpinner';
import { appNavigator } from '../../ui/navigation/Navigator';
import { ask } from '../../ui/overlays/ask';
import { showFailed } from '../../ui/overlays/toasts';
import { joinGroup, openOnceJoined } from './joinGroup';

/** Joins the group. Returns true if the player is a member now. */
export async function acceptGroupInvite(group: Group): Promise<boolean> {
  const inviter = service(GroupsService).inviterIn(group.id);
  const isIn = await joinGroup(group);
  if (isIn) {
    const about = { group_id: group.id, invited_by: inviter, type: group.type };
    service(AppAnalytics).logEvent(TrackingEvent.acceptInviteGroup, about);
  }
  return isIn;
}

export async function declineGroupInvite(group: Group): Promise<void> {
  const isHere = appNavigator.noteTop();
  const isDone = await requestWithSpinner({
    name: `decline ${group.id}`,
    message: 'Please wait...',
    send: () => service(GroupMembership).declineGroupInvite(group.id),
    onResult: (isDeclined) => {
      if (!isDeclined) showFailed();
      return isDeclined;
    },
  });
  if (isDone && isHere()) returnHome(HomeTab.groups);
}

/** Asks a guest whether to join. Returns true if the player is a member now. */
export async function groupInviteDialog(group: Group): Promise<boolean> {
  const isWanted = await ask({
    picture: <GroupAvatar groupId={group.id} size={92} />,
    title: 'Accept Invite?',
    message: (
      <>
        Do you want to join the group <b>"{group.name}"</b>
      </>
    ),
    no: 'Decline',
    yes: 'Accept',
    mayWait: true,
  });
  if (isWanted) return acceptGroupInvite(group);
  if (isWanted === false) await declineGroupInvite(group);
  return false;
}

/** Asks a guest whether to join, and opens the group's home after that. */
export const answerGroupInvite = (group: Group): Promise<boolean> =>
  openOnceJoined(group, groupInviteDialog(group));
