import type { Group } from '../../records/groups/Group';
import { GamesService } from '../../registry/contracts/GamesService';
import { GroupMembership } from '../../registry/contracts/GroupMembership';
import { Players } from '../../registry/contracts/Players';
import { service } from '../../registry/services';
import { showJoinRefusal } from './notices';

/** Everybody whom the player has played with, the best of the last days first. */
export const knownPlayerIds = (): readonly string[] => [
  ...new Set(service(GamesService).recentOpponentIds()),
];

/** Those who could still be invited. */
export const invitableFriendIds = ({ invitedIds, memberIds }: Group): readonly string[] =>
  knownPlayerIds().filter((id) => !invitedIds.includes(id) && !memberIds.includes(id));

/** Invites a player, unless the group asks for a higher level than theirs. */
export async function invitePlayer(group: Group, playerId: string): Promise<boolean> {
  const { user } = await service(Players).fetchPlayer(playerId);
  if (group.type === 'public' && group.minLevelToJoin > (user.level ?? 0)) {
    showJoinRefusal('level', group);
    return false;
  }
  return service(GroupMembership).sendGroupInvite(group.id, playerId);
}
