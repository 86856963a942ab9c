import type { Group } from '../../records/groups/Group';
import { GroupFinder } from '../../registry/contracts/GroupFinder';
import { GroupMembership, type JoinOutcome } from '../../registry/contracts/GroupMembership';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { openGroupHomeScreen } from '../../services/groups/groupNavigation';
import { saveGroupToJoin } from '../../services/groups/groupToJoin';
import { HomeTab, returnHome } from '../../services/home/homeNavigation';
import { requestWithSpinner } from '../../ui/loading/requestWithSpinner';
import { appNavigator } from '../../ui/navigation/Navigator';
import { showFailed } from '../../ui/overlays/toasts';
import { showJoinRefusal } from './notices';

/**
 * Joins the group or shows why that isn't possible. If the group is full or the player is in too many groups, the
 * invitation is withdrawn.
 */
export async function joinGroup(group: Group, message = 'Joining group...'): Promise<boolean> {
  const isIn = await requestWithSpinner({
    name: `join ${group.id}`,
    message,
    send: () => service(GroupMembership).joinGroup(group.id),
    onResult: (outcome) => tellOutcome(group, outcome),
  });
  return isIn ?? false;
}

function tellOutcome(group: Group, outcome: JoinOutcome): boolean {
  if (outcome === 'joined') return true;
  if (outcome === 'failed') showFailed();
  else {
    if (outcome === 'full' || outcome === 'limit')
      void service(GroupMembership).withdrawGroupInvite(group.id, service(OwnPlayer).playerId);
    if (outcome === 'locked') saveGroupToJoin(group.id);
    // It may have been recommended, and others can be joined.
    service(GroupFinder)
      .refreshRecommendedGroups()
      .catch((error) => console.warn('No other groups can be recommended', error));
    showJoinRefusal(outcome, group, outcome === 'full' ? leaveFullGroup : undefined);
  }
  return false;
}

/** Without an invitation a guest has nothing to do on the group's home. */
function leaveFullGroup(): void {
  if (appNavigator.isOnTop('/groupHomeScreen')) returnHome(HomeTab.groups);
}

/** Joins the group and opens its home. Returns true if the player is a member now. */
export const joinAndOpen = (group: Group, message?: string): Promise<boolean> =>
  openOnceJoined(group, joinGroup(group, message));

/** Opens the group's home, in its current state, once the player is a member. Returns false if they don't join. */
export async function openOnceJoined(group: Group, joining: Promise<boolean>): Promise<boolean> {
  const isHere = appNavigator.noteTop();
  if (!(await joining)) return false;
  const joined = await service(GroupsService)
    .getGroupCached(group.id)
    .catch(() => undefined);
  if (isHere()) openGroupHomeScreen(joined ?? group);
  return true;
}
