import { collectionPath } from '../../src/records/documentPath';
import type { GameStatus } from '../../src/records/GameData';
import { where } from '../../src/records/where';
import type { OpenCommit } from '../documents/Commits';

/**
 * Whom the player has games with, in one state or in any. Never ask for a robot: each of them plays with everybody, so
 * there is no end to their games.
 */
export function opponentsOf(documents: OpenCommit, playerId: string, status?: GameStatus): Set<string> {
  const theirs = where('games_v1', 'players', 'array-contains', playerId);
  const games = documents.query({
    collection: collectionPath('games_v1'),
    where: status ? [theirs, where('games_v1', 'status', '==', status)] : [theirs],
  });
  const players = games.flatMap(({ data }) => (Array.isArray(data.players) ? data.players.map(String) : []));
  return new Set(players.filter((id) => id !== playerId));
}
