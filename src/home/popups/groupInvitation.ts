import { joiningLevel } from '../../data/groups/groupLimits';
import { isGroupMember } from '../../data/groups/membershipRules';
import { FeatureLoader } from '../../registry/contracts/FeatureLoader';
import { GroupsService } from '../../registry/contracts/GroupsService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { groupToJoin, removeGroupToJoin } from '../../services/groups/groupToJoin';
import type { Show } from './HomePopup';

/** Shows a saved invitation to a group as soon as the player's level allows joining. */
export async function groupInvitation(): Promise<Show | undefined> {
  const groupId = groupToJoin();
  const { playerId, currentPlayer } = service(OwnPlayer);
  if (!groupId || (currentPlayer.user.level ?? 0) < joiningLevel) return undefined;
  const [{ answerGroupInvite }] = await Promise.all([
    import('../../groups/membership/groupInviteDialog'),
    service(FeatureLoader).open('groups'),
  ]);
  const group = await service(GroupsService).getGroupCached(groupId);
  if (!group || isGroupMember(group, playerId)) {
    removeGroupToJoin();
    return undefined;
  }
  return () => {
    removeGroupToJoin();
    void answerGroupInvite(group);
  };
}
