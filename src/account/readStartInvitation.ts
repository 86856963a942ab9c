import { isPlainId } from '../data/players/PlayerRepository';
import { takeLaunchLink } from '../device/launchLink';
import { isEmptyPlayer } from '../records/PlayerRecord';
import type { StartInvitation } from '../registry/contracts/AppLoadingService';
import { GroupLinks } from '../registry/contracts/GroupLinks';
import type { PlayerService } from '../registry/contracts/PlayerService';
import { hasService, service } from '../registry/services';

/** 'broken' for an invitation to nobody; nothing when no invitation opened the game. */
export async function readStartInvitation(
  players: Pick<PlayerService, 'playerId' | 'fetchPlayer'>,
  link = takeLaunchLink(),
): Promise<StartInvitation | 'broken' | undefined> {
  try {
    const opened = await link;
    if (opened?.pathname !== '/invite') return undefined;
    const playerId = opened.searchParams.get('playerId');
    if (playerId !== null) {
      if (playerId === players.playerId) return undefined;
      const player = isPlainId(playerId) ? await players.fetchPlayer(playerId) : undefined;
      return player && !isEmptyPlayer(player) ? { kind: 'gameInvite', player } : 'broken';
    }
    const groupId = opened.searchParams.get('groupId');
    if (groupId === null) return undefined;
    const isOpen =
      isPlainId(groupId) && hasService(GroupLinks) && (await service(GroupLinks).canOpen(groupId));
    return isOpen ? { kind: 'groupInvite', groupId } : 'broken';
  } catch (error) {
    console.error('The invitation cannot be read', error);
    return 'broken';
  }
}
