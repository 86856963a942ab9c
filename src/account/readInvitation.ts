import { isId } from '../backend/shared/ids';
import { isEmptyPlayer } from '../records/PlayerRecord';
import type { StartInvitation } from '../registry/contracts/AppLoadingService';
import { GroupLinks } from '../registry/contracts/GroupLinks';
import type { OwnPlayer } from '../registry/contracts/OwnPlayer';
import type { Players } from '../registry/contracts/Players';
import { hasService, service } from '../registry/services';

/** Returns who or what a link invites to, or undefined if the link is no invitation. */
export async function readInvitation(
  link: URL | undefined,
  { playerId: ownId }: Pick<OwnPlayer, 'playerId'>,
  players: Pick<Players, 'fetchPlayer'>,
): Promise<StartInvitation | undefined> {
  if (link?.pathname !== '/invite') return undefined;
  const playerId = link.searchParams.get('playerId');
  const groupId = link.searchParams.get('groupId');
  if (playerId === ownId) return undefined;
  try {
    if (playerId !== null) {
      const player = isId(playerId) ? await players.fetchPlayer(playerId) : undefined;
      return player && !isEmptyPlayer(player) ? { kind: 'gameInvite', player } : 'broken';
    }
    if (groupId && isId(groupId) && hasService(GroupLinks)) {
      if (await service(GroupLinks).canOpen(groupId)) return { kind: 'groupInvite', groupId };
    }
  } catch (error) {
    console.error('The invitation cannot be read', error);
  }
  return 'broken';
}
