import { arrayUnion } from '../../src/backend/Documents';
import { Timestamp } from '../../src/backend/Timestamp';
import { collectionPath, documentPath } from '../../src/records/documentPath';
import { eitherTurn, type GameData, gameDataToJson, newGameData } from '../../src/records/GameData';
import { gameListShape } from '../../src/records/GameList';
import { type MatchData, readMatchData } from '../../src/records/MatchData';
import { where } from '../../src/records/where';
import { day } from '../../src/state/durations';
import type { OpenCommit } from '../documents/Commits';
import { isHiddenPlayer } from '../documents/rules/common';
import { readable } from '../documents/rules/readable';
import { isRobot } from '../robots/robotList';
import type { FunctionScope, FunctionTopic, Reacting } from './Functions';
import { playTogether } from './playTogether';

/** Milliseconds that a request looks for an opponent. */
const matchRequestLifetime = day;
/** Requests read at once, and how often more are read. */
const pageSize = 20;
const maxPages = 10;

/** Returns a game in which both players have drawn already, so both guess first, in any order. */
function newMatchedGame(one: MatchData, other: MatchData): GameData {
  const game = newGameData(one.createdBy, other.createdBy, 'random');
  const drawn = ({ createdBy, drawingKey }: MatchData) => ({
    [createdBy]: { ...game.canvasData[createdBy]!, state: 'guess' as const, currentDrawingKey: drawingKey },
  });
  return { ...game, turn: eitherTurn, canvasData: { ...drawn(one), ...drawn(other) } };
}

function addToGameList(documents: OpenCommit, playerId: string, gameId: string): void {
  const path = documentPath('users/games', playerId, 'gameList');
  if (documents.get(path)) documents.update(path, { gameIds: arrayUnion(gameId) });
  else documents.set(path, gameListShape.write({ gameIds: [gameId] }));
}

/**
 * Starts a game from two requests with their drawings. Stores the game first, since phones read it as soon as their
 * request has its id. Robots have neither requests nor a list of games.
 */
export function beginMatchedGame(documents: OpenCommit, first: MatchData, second: MatchData): void {
  const game = newMatchedGame(first, second);
  documents.set(documentPath('games_v1', game.id), gameDataToJson(game));
  const pairs = [
    [second, first],
    [first, second],
  ] as const;
  for (const [{ id, createdBy }, opponent] of pairs) {
    if (isRobot(createdBy)) continue;
    addToGameList(documents, createdBy, game.id);
    documents.update(documentPath('matchmaking', id), {
      matched: true,
      opponentId: opponent.createdBy,
      gameId: game.id,
    });
  }
}

/**
 * Returns the requests that wait, in parts: first the latest ones, then those of one player after the other, beginning
 * after this one. So nobody can hide the others with many requests.
 */
function* waitingRequests(documents: OpenCommit, playerId: string): Generator<MatchData[]> {
  const collection = collectionPath('matchmaking');
  const isWaiting = where('matchmaking', 'matched', '==', false);
  const oldest = Timestamp.fromMillis(documents.now.toMillis() - matchRequestLifetime);
  const read = (found: ReturnType<OpenCommit['peek']>) =>
    found
      .flatMap(({ data }) => readable(() => readMatchData(data)) ?? [])
      .filter(({ createdAt }) => createdAt.compare(oldest) > 0);
  const latest = documents.peek({
    collection,
    where: [isWaiting, where('matchmaking', 'createdAt', '>', oldest)],
    orderBy: [{ field: ['createdAt'], descending: true }],
    limit: pageSize,
  });
  yield read(latest);
  // The latest ones are all that there are.
  if (latest.length < pageSize) return;
  let [last, isAround] = [playerId, false];
  for (let page = 0; page < maxPages && !(isAround && last >= playerId); page++) {
    const next = documents.peek({
      collection,
      where: [isWaiting],
      orderBy: [{ field: ['createdBy'] }],
      startAfter: [last],
      limit: pageSize,
    });
    yield read(next);
    if (next.length === pageSize) last = String(next.at(-1)!.data.createdBy);
    else if (isAround) return;
    else [last, isAround] = ['', true];
  }
}

/** Leaves out players who can't be found, and those that the player knows already. */
function candidatesIn(documents: OpenCommit, requests: MatchData[], playerId: string): MatchData[] {
  const others = requests.filter(({ createdBy }) => createdBy !== playerId);
  if (others.length === 0) return [];
  const ids = [...new Set(others.map(({ createdBy }) => createdBy))];
  const users = documents.peek({ collection: collectionPath('users'), ids });
  const hidden = new Set(users.filter(({ data }) => isHiddenPlayer(data)).map(({ id }) => id));
  const strangers = new Set(ids.filter((id) => !hidden.has(id) && !playTogether(documents, playerId, id)));
  return others.filter(({ createdBy }) => strangers.has(createdBy));
}

/**
 * Matches a request with another one. Runs after the request is stored: of two that arrive at the same time, at least
 * one then finds the other. Only the two requests are locked, so that hundreds can be matched at once.
 */
function findOpponent({ documents }: FunctionScope, id: string): void {
  const stored = documents.get(documentPath('matchmaking', id));
  const request = stored && readMatchData(stored);
  if (!request || request.matched) return;
  if (isHiddenPlayer(documents.get(documentPath('users', request.createdBy)))) return;
  for (const waiting of waitingRequests(documents, request.createdBy)) {
    const candidates = candidatesIn(documents, waiting, request.createdBy);
    candidates.sort((one, other) => (one.id < other.id ? -1 : 1));
    // Each starts with the next id after its own, so that those who look at the same time try different ones.
    const later = candidates.filter((candidate) => candidate.id > request.id);
    for (const candidate of new Set([...later, ...candidates])) {
      const now = documents.get(documentPath('matchmaking', candidate.id));
      if (!now) return;
      // Somebody else was faster.
      if (now.matched) continue;
      beginMatchedGame(documents, candidate, request);
      return;
    }
  }
}

function followRequest({ path, after, afterwards }: Reacting<'matchmaking'>): void {
  if (after?.matched === false) afterwards((scope) => findOpponent(scope, path[1]!));
}

/** Matches players who look for a random opponent. */
export const matches: FunctionTopic = { reactions: [{ on: 'matchmaking', run: followRequest }] };
