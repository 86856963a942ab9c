import { collectionPath } from '../../src/records/documentPath';
import type { GameStatus } from '../../src/records/GameData';
import { where } from '../../src/records/where';
import type { OpenCommit } from '../documents/Commits';

/** Finds the games of these two players with each other, without reading any of their others. */
export const gamesBetween = (one: string, other: string) =>
  where('games_v1', 'players', 'in', [
    [one, other],
    [other, one],
  ]);

/** True if the two players have a game with each other, however it stands. */
export function playTogether(
  documents: OpenCommit,
  one: string,
  other: string,
  status?: GameStatus,
): boolean {
  const theirs = gamesBetween(one, other);
  const games = documents.peek({
    collection: collectionPath('games_v1'),
    where: status ? [theirs, where('games_v1', 'status', '==', status)] : [theirs],
    limit: 1,
  });
  return games.length > 0;
}
