import type { Group } from '../../records/groups/Group';
import { GamesService } from '../../registry/contracts/GamesService';
import { GroupMembership, type InviteOutcome } from '../../registry/contracts/GroupMembership';
import { Players } from '../../registry/contracts/Players';
import { service } from '../../registry/services';
import { showFailed, showToast } from '../../ui/overlays/toasts';
import { showJoinRefusal } from './notices';

/** Returns the player's opponents in all games, those of the last days first. */
export const knownPlayerIds = (): readonly string[] => service(GamesService).recentOpponentIds();

/** Returns the opponents who can still be invited. */
export const invitableFriendIds = ({ invitedIds, memberIds }: Group): readonly string[] =>
  knownPlayerIds().filter((id) => !invitedIds.includes(id) && !memberIds.includes(id));

const reasons: Readonly<Record<'send' | 'withdraw', Partial<Record<InviteOutcome, string>>>> = {
  send: {
    full: 'This group is full.',
    denied: 'Only the owner and moderators can invite this player back.',
  },
  withdraw: { denied: 'Only the owner, a moderator or whoever sent this invitation can withdraw it.' },
};

/** Returns true on success. Otherwise shows the reason. */
function tellOutcome(step: keyof typeof reasons, outcome: InviteOutcome): boolean {
  if (outcome === 'done') return true;
  const reason = reasons[step][outcome];
  if (reason) showToast(reason);
  else showFailed();
  return false;
}

/** Invites a player whose level is high enough for the group. Returns true on success. */
export async function invitePlayer(group: Group, playerId: string): Promise<boolean> {
  const { user } = await service(Players).fetchPlayer(playerId);
  if (group.type === 'public' && group.minLevelToJoin > (user.level ?? 0)) {
    showJoinRefusal('level', group);
    return false;
  }
  return tellOutcome('send', await service(GroupMembership).sendGroupInvite(group.id, playerId));
}

export const withdrawInvite = async ({ id }: Group, playerId: string): Promise<boolean> =>
  tellOutcome('withdraw', await service(GroupMembership).withdrawGroupInvite(id, playerId));
