import { BackendError } from '../../src/backend/BackendError';
import { arrayUnion } from '../../src/backend/Documents';
import { isStoredMap } from '../../src/backend/shared/values';
import { Timestamp } from '../../src/backend/Timestamp';
import { opponentIdOf } from '../../src/data/games/turnRules';
import type { CanvasState } from '../../src/records/CanvasData';
import { collectionPath, documentPath } from '../../src/records/documentPath';
import {
  eitherTurn,
  type GameData,
  gameDataToJson,
  newGameData,
  readGameData,
} from '../../src/records/GameData';
import { gameListShape } from '../../src/records/GameList';
import { type MatchData, readMatchData } from '../../src/records/MatchData';
import { where } from '../../src/records/where';
import type { OpenCommit } from '../documents/Commits';
import { isHiddenPlayer } from '../documents/rules/common';
import { readable } from '../documents/rules/readable';
import { isRobot } from '../robots/robotList';
import type { FunctionScope, FunctionTopic, Reacting } from './Functions';
import { nameOf } from './nameOf';
import { opponentsOf } from './opponentsOf';

const hour = 3_600_000;
/** Milliseconds that a request looks for an opponent. */
const matchRequestLifetime = 24 * hour;
/**
 * Milliseconds for which requests are stored. Phones may send an old request again, and must still get its result.
 */
const matchRequestRetention = 30 * 24 * hour;
const maxRequests = 100;

/** Returns the requests that are still waiting for an opponent, oldest first. */
export function openRequests(documents: OpenCommit): MatchData[] {
  const oldest = Timestamp.fromMillis(documents.now.toMillis() - matchRequestLifetime);
  return documents
    .query({
      collection: collectionPath('matchmaking'),
      where: [where('matchmaking', 'matched', '==', false), where('matchmaking', 'createdAt', '>', oldest)],
      orderBy: [{ field: ['createdAt'] }],
      limit: maxRequests,
    })
    .flatMap(({ data }) => readable(() => readMatchData(data)) ?? []);
}

function forgetOldRequests({ documents }: FunctionScope): void {
  const oldest = Timestamp.fromMillis(documents.now.toMillis() - matchRequestRetention);
  const old = documents.query({
    collection: collectionPath('matchmaking'),
    where: [where('matchmaking', 'createdAt', '<', oldest)],
    orderBy: [{ field: ['createdAt'] }],
    limit: maxRequests,
  });
  for (const { path } of old) documents.delete(path);
}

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

function pairRequest({ after, documents }: Reacting<'matchmaking'>): void {
  if (after?.matched !== false) return;
  const request = readMatchData(after);
  const others = openRequests(documents).filter(({ createdBy }) => createdBy !== request.createdBy);
  const canBeFound = (playerId: string) => !isHiddenPlayer(documents.get(documentPath('users', playerId)));
  if (others.length === 0 || !canBeFound(request.createdBy)) return;
  const known = opponentsOf(documents, request.createdBy);
  const partner = others.find(({ createdBy }) => !known.has(createdBy) && canBeFound(createdBy));
  if (partner) beginMatchedGame(documents, partner, request);
}

/** Returns the notification's text from the guess record, which is stored together with the turn. */
function guessNews(documents: OpenCommit, drawingKey: string, guesserId: string): string {
  const record =
    drawingKey && documents.get(documentPath('drawings_v3/guess_records', drawingKey, guesserId));
  const result = record ? record.result : undefined;
  if (!isStoredMap(result)) return 'has played your drawing. See how it went!';
  return result.guessed === true
    ? 'has guessed your drawing. See how!'
    : 'could not guess your drawing. See how it went!';
}

/** Notifies players when they have received a drawing, or when theirs was guessed. */
function announceTurn({ before, after, documents, notify }: Reacting<'games_v1'>): void {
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
 * Refuses a new game if one player has blocked the other, even if their phone doesn't know that yet, or if its
 * creator has already started one with the same opponent. If two players start a game with each other at the same
 * time, both games stay, so that neither loses a drawing.
 */
function refuseSecond({ before, after, documents }: Reacting<'games_v1'>): void {
  if (before || after?.status !== 'active') return;
  const { players, createdBy } = readGameData(after);
  const [robots, people] = [players.filter(isRobot), players.filter((id) => !isRobot(id))];
  const [one = '', other = ''] = [...people, ...robots];
  if (opponentsOf(documents, one, 'blocked').has(other)) {
    throw new BackendError('permission-denied', 'One of the players has blocked the other', 'blocked');
  }
  // Several games with the same robot are allowed, since there are few robots and players who wait for a match get
  // one.
  if (robots.length > 0) return;
  const begun = documents.query({
    collection: collectionPath('games_v1'),
    where: [
      where('games_v1', 'players', 'array-contains', one),
      where('games_v1', 'players', 'array-contains', other),
      where('games_v1', 'status', '==', 'active'),
      where('games_v1', 'createdBy', '==', createdBy),
    ],
    limit: 2,
  });
  if (begun.length > 1) {
    throw new BackendError('permission-denied', 'The player has a game with the other already', 'playing');
  }
}

export const games: FunctionTopic = {
  reactions: [
    { on: 'matchmaking', run: pairRequest },
    { on: 'games_v1', run: refuseSecond },
    { on: 'games_v1', run: announceTurn },
  ],
  jobs: [{ name: 'forget old match requests', everySeconds: 60, run: forgetOldRequests }],
};
