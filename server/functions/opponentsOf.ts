import { collectionPath } from '../../src/records/documentPath';
import type { GameStatus } from '../../src/records/GameData';
import { where } from '../../src/records/where';
import type { OpenCommit } from '../documents/Commits';

/**
 * Returns the ids of players that this one has games with. Never call it for a robot: robots play with everybody, so it
 * would read far too many games.
 */
export function opponentsOf(documents: OpenCommit, playerId: string): Set<string> {
  const games = documents.peek({
    collection: collectionPath('games_v1'),
    where: [where('games_v1', 'players', 'array-contains', playerId)],
  });
  const players = games.flatMap(({ data }) => (Array.isArray(data.players) ? data.players.map(String) : []));
  return new Set(players.filter((id) => id !== playerId));
}

/** True if the two players have a game with each other, however it stands. Reads no other games. */
export function playTogether(
  documents: OpenCommit,
  one: string,
  other: string,
  status?: GameStatus,
): boolean {
  const pairs = [
    [one, other],
    [other, one],
  ];
  const theirs = where('games_v1', 'players', 'in', pairs);
  const games = documents.peek({
    collection: collectionPath('games_v1'),
    where: status ? [theirs, where('games_v1', 'status', '==', status)] : [theirs],
    limit: 1,
  });
  return games.length > 0;
}
