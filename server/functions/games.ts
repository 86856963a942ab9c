import { BackendError } from '../../src/backend/BackendError';
import { isStoredMap } from '../../src/backend/shared/values';
import { opponentIdOf } from '../../src/data/games/turnRules';
import type { CanvasState } from '../../src/records/CanvasData';
import { collectionPath, documentPath } from '../../src/records/documentPath';
import {
  eitherTurn,
  type GameData,
  type GameStatus,
  gameDataToJson,
  newGameData,
  readGameData,
} from '../../src/records/GameData';
import { type MatchData, readMatchData } from '../../src/records/MatchData';
import { where } from '../../src/records/where';
import type { Change, OpenCommit } from '../documents/Commits';
import { readable } from '../documents/rules/readable';
import { isRobot } from '../robots/robotList';
import type { FunctionScope, FunctionTopic } from './Functions';
import { nameOf } from './nameOf';
import { isHidden } from './players';

const matchRequestLifetime = 24 * 3_600_000;

/** Whether there are games of these two in such a state; with a player, only those that this one has begun. */
function haveGames(
  documents: OpenCommit,
  [one, other]: readonly [string, string],
  status: GameStatus,
  { count = 1, createdBy }: { readonly count?: number; readonly createdBy?: string } = {},
): boolean {
  const has = (playerId: string) => where('games_v1', 'players', 'array-contains', playerId);
  const begun = createdBy === undefined ? [] : [where('games_v1', 'createdBy', '==', createdBy)];
  const conditions = [has(one), has(other), where('games_v1', 'status', '==', status), ...begun];
  const found = documents.query({ collection: collectionPath('games_v1'), where: conditions, limit: count });
  return found.length >= count;
}

export const haveBlocked = (documents: OpenCommit, one: string, other: string): boolean =>
  haveGames(documents, [one, other], 'blocked');

export const playTogether = (documents: OpenCommit, one: string, other: string): boolean =>
  haveGames(documents, [one, other], 'active');

/** Requests that wait for an opponent, the oldest first. */
export function openRequests(documents: OpenCommit): MatchData[] {
  const oldest = documents.now.toMillis() - matchRequestLifetime;
  return documents
    .query({
      collection: collectionPath('matchmaking'),
      where: [{ field: ['matched'], is: '==', value: false }],
    })
    .flatMap(({ data }) => readable(() => readMatchData(data)) ?? [])
    .filter(({ createdAt }) => createdAt.toMillis() > oldest)
    .sort((one, other) => one.createdAt.compare(other.createdAt));
}

function mayMeet(documents: OpenCommit, one: string, other: string): boolean {
  if (one === other || haveBlocked(documents, one, other)) return false;
  if ([one, other].some((id) => isHidden(documents.get(documentPath('users', id))))) return false;
  if (isRobot(one) || isRobot(other)) return isRobot(one) !== isRobot(other);
  return !playTogether(documents, one, other);
}

/** Each of the two has drawn already: both guess first, whoever comes first. */
function newMatchedGame(one: MatchData, other: MatchData): GameData {
  const game = newGameData(one.createdBy, other.createdBy, 'random');
  const drawn = ({ createdBy, drawingKey }: MatchData) => ({
    [createdBy]: { ...game.canvasData[createdBy]!, state: 'guess' as const, currentDrawingKey: drawingKey },
  });
  return { ...game, turn: eitherTurn, canvasData: { ...drawn(one), ...drawn(other) } };
}

function addToGameList(documents: OpenCommit, playerId: string, gameId: string): void {
  const path = documentPath('users/games', playerId, 'gameList');
  const gameIds = documents.get(path)?.gameIds;
  documents.set(path, { gameIds: [...(Array.isArray(gameIds) ? gameIds : []), gameId] });
}

/** The game comes first: the players' phones read it as soon as their request names it. */
function pairRequest({ after, documents }: Change & FunctionScope): void {
  if (after?.matched !== false) return;
  const request = readMatchData(after);
  const partner = openRequests(documents).find(
    ({ id, createdBy }) => id !== request.id && mayMeet(documents, createdBy, request.createdBy),
  );
  if (!partner) return;
  const game = newMatchedGame(partner, request);
  documents.set(documentPath('games_v1', game.id), gameDataToJson(game));
  const pairs = [
    [request, partner],
    [partner, request],
  ] as const;
  for (const [{ id, createdBy }, opponent] of pairs) {
    addToGameList(documents, createdBy, game.id);
    documents.update(documentPath('matchmaking', id), [
      [['matched'], true],
      [['opponentId'], opponent.createdBy],
      [['gameId'], game.id],
    ]);
  }
}

/** What the guesser's own record says: it is stored together with the turn. */
function guessNews(documents: OpenCommit, drawingKey: string, guesserId: string): string {
  const record =
    drawingKey && documents.get(documentPath('drawings_v3/guess_records', drawingKey, guesserId));
  const result = record ? record.result : undefined;
  if (!isStoredMap(result)) return 'has played your drawing. See how it went!';
  return result.guessed === true
    ? 'has guessed your drawing. See how!'
    : 'could not guess your drawing. See how it went!';
}

/** Tells players when a drawing has come for them, or when theirs was guessed. */
function announceTurn({ before, after, documents, notify }: Change & FunctionScope): void {
  if (after?.status !== 'active') return;
  const game = readGameData(after);
  const old = before && readGameData(before);
  const turnedTo = (playerId: string, state: CanvasState) =>
    game.canvasData[playerId]?.state === state && old?.canvasData[playerId]?.state !== state;
  for (const playerId of game.players) {
    const opponentId = opponentIdOf(game, playerId);
    const news = turnedTo(opponentId, 'guess')
      ? 'has sent you a drawing to guess!'
      : turnedTo(playerId, 'playback') &&
        guessNews(documents, game.canvasData[playerId]?.currentDrawingKey ?? '', opponentId);
    if (!news) continue;
    const body = `${nameOf(documents, opponentId)} ${news}`;
    notify(playerId, { title: 'Scrawlix Me', body, data: { gameId: game.id } });
  }
}

/**
 * Whoever was blocked cannot start anew, whatever their phone still shows; nor can who has begun a game with the other
 * already. Two who start with each other at the same time both keep what they have drawn.
 */
function refuseSecond({ before, after, documents }: Change & FunctionScope): void {
  if (before || after?.status !== 'active') return;
  const { players, createdBy } = readGameData(after);
  const [one = '', other = ''] = players;
  if (haveBlocked(documents, one, other)) {
    throw new BackendError('permission-denied', 'One of the players has blocked the other', 'blocked');
  }
  // There are few house players, and each game with one is a match for somebody who waits.
  if (isRobot(one) || isRobot(other)) return;
  if (haveGames(documents, [one, other], 'active', { count: 2, createdBy })) {
    throw new BackendError('permission-denied', 'The player has a game with the other already', 'playing');
  }
}

export const games: FunctionTopic = {
  reactions: [
    { on: 'matchmaking', run: pairRequest },
    { on: 'games_v1', run: refuseSecond },
    { on: 'games_v1', run: announceTurn },
  ],
};
