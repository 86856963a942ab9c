import type { DocumentPath, StoredMap } from '../../../src/backend/Documents';
import type { KnownFields } from '../../../src/backend/FieldPath';
import { isId } from '../../../src/backend/shared/ids';
import { sameValue } from '../../../src/backend/shared/values';
import { Timestamp } from '../../../src/backend/Timestamp';
import {
  drawingToGuess,
  finishedGuess,
  opponentIdOf,
  sentDrawing,
  watchedPlayback,
} from '../../../src/data/games/turnRules';
import { fitsBoard } from '../../../src/guessing/board/TileBoard';
import type { CanvasData } from '../../../src/records/CanvasData';
import { readChatMessage } from '../../../src/records/ChatMessage';
import type { StoredOf } from '../../../src/records/collections';
import { drawingCaptionShape } from '../../../src/records/DrawingData';
import { documentPath } from '../../../src/records/documentPath';
import { type GameData, readGameData } from '../../../src/records/GameData';
import { readGuessRecord } from '../../../src/records/GuessRecord';
import { readMatchData } from '../../../src/records/MatchData';
import { sameRecord } from '../../../src/records/sameRecord';
import { anyId, type ReadDocument, type WriteRequest } from '../AccessRules';
import { isGroupDrawing, mayChangeGroupDrawing, mayWriteOwnGuess } from './canvases';
import { maySpeak, takesLikeBack } from './chats';
import {
  changesOnly,
  closed,
  isListed,
  leavesOwnMarks,
  maxListed,
  published,
  type TopicRules,
} from './common';
import { readable } from './readable';

const isListOf = (value: unknown): value is string[] => Array.isArray(value);
const hasPlayer = (game: StoredMap | undefined, playerId: string) => isListed(game?.players, playerId);

/** Returns the fields that a move decides. Times come from the device, and settings belong to each player. */
function moveFields(game: GameData): object {
  const canvases = Object.entries(game.canvasData).map(
    ([playerId, canvas]): [string, Partial<CanvasData>] => [
      playerId,
      {
        state: canvas.state,
        id: canvas.id,
        ...(canvas.currentDrawingKey && { drawing: canvas.currentDrawingKey }),
      },
    ],
  );
  const { updatedAt: _, gameSettingsData: __, ...rest } = game;
  return { ...rest, canvasData: Object.fromEntries(canvases) };
}

const isForGame = (drawing: KnownFields<StoredOf<'drawings_v3'>> | undefined): boolean =>
  typeof drawing?.cid === 'string';

/**
 * True if the opponent can open this drawing and store a guess. There is only one guess for each drawing, player and
 * game.
 */
function maySend({ id, playerId, getAfter }: WriteRequest, drawingId = '', opponentId = ''): boolean {
  if (!isId(drawingId)) return false;
  const drawing = getAfter(documentPath('drawings_v3', drawingId));
  const guess = opponentId && getAfter(documentPath('drawings_v3/guess_records', drawingId, opponentId));
  return drawing?.pid === playerId && isForGame(drawing) && !(guess && guess.gid === id);
}

function isNewGame(request: WriteRequest<StoredOf<'games_v1'>>, game: GameData): boolean {
  const { playerId, id } = request;
  const opponentId = game.players[1];
  return (
    game.id === id &&
    game.players.length === 2 &&
    game.players[0] === playerId &&
    game.createdBy === playerId &&
    opponentId !== undefined &&
    opponentId !== playerId &&
    game.status === 'active' &&
    game.streak === 0 &&
    game.maxStreak === 0 &&
    game.turn === opponentId &&
    game.canvasData[playerId]?.state === 'guess' &&
    game.canvasData[opponentId]?.state === 'wait' &&
    !game.canvasData[opponentId].currentDrawingKey &&
    maySend(request, game.canvasData[playerId].currentDrawingKey)
  );
}

/** Returns the result in the player's guess record; undefined if there is none. */
function storedGuess(
  { playerId, getAfter }: WriteRequest<StoredOf<'games_v1'>>,
  game: GameData,
): boolean | undefined {
  const drawingId = drawingToGuess(game, playerId);
  const record = drawingId
    ? getAfter(documentPath('drawings_v3/guess_records', drawingId, playerId))
    : undefined;
  return readable(() => record && readGuessRecord(record).result?.guessed);
}

function isOwnMove(request: WriteRequest<StoredOf<'games_v1'>>, before: GameData, after: GameData): boolean {
  const { playerId } = request;
  const now = Timestamp.now();
  const drawingKey = after.canvasData[playerId]?.currentDrawingKey;
  const isSending = drawingKey !== undefined && drawingKey !== before.canvasData[playerId]?.currentDrawingKey;
  const guessed = storedGuess(request, before);
  const reachable = [
    before,
    { ...before, status: 'blocked' as const },
    isSending &&
      maySend(request, drawingKey, opponentIdOf(before, playerId)) &&
      sentDrawing(before, playerId, drawingKey, now),
    guessed !== undefined && finishedGuess(before, playerId, guessed, now),
    watchedPlayback(before, playerId, now),
  ];
  return reachable.some((game) => game && sameRecord(moveFields(game), moveFields(after)));
}

/** Players may change only their own settings. */
function keepsOthersSettings(playerId: string, before: GameData, after: GameData): boolean {
  const others = ({ gameSettingsData: { chatMuteSettings, gameArchiveSettings } }: GameData) => ({
    chat: { ...chatMuteSettings, [playerId]: true },
    archived: { ...gameArchiveSettings, [playerId]: true },
  });
  return sameRecord(others(before), others(after));
}

function mayWriteGame(request: WriteRequest<StoredOf<'games_v1'>>): boolean {
  const { playerId, before, after } = request;
  if (before && !hasPlayer(before, playerId)) return false;
  // Blocked games can't be deleted, since they are the record of who has blocked whom.
  if (!after) return before?.status !== 'blocked';
  const next = readable(() => readGameData(after));
  if (!next) return false;
  if (!before) return isNewGame(request, next);
  const last = readable(() => readGameData(before));
  return last !== undefined && isOwnMove(request, last, next) && keepsOthersSettings(playerId, last, next);
}

/** A player who starts a game also adds it to the opponent's list: once, or the list could be filled up. */
function mayWriteGameList(request: WriteRequest<StoredOf<'users/games'>>): boolean {
  const { playerId, id, path, before, after, getAfter } = request;
  const ownerId = path[1]!;
  if (id !== 'gameList') return false;
  if (ownerId === playerId) return true;
  const old = isListOf(before?.gameIds) ? before.gameIds : [];
  if (!isListOf(after?.gameIds) || !changesOnly(request, 'gameIds')) return false;
  const added = after.gameIds.slice(old.length);
  return (
    (before !== undefined || added.length > 0) &&
    new Set([...old, ...added]).size === new Set(old).size + added.length &&
    sameValue(old, after.gameIds.slice(0, old.length)) &&
    added.every((gameId) => {
      const game = getAfter(documentPath('games_v1', gameId));
      return hasPlayer(game, playerId) && hasPlayer(game, ownerId);
    })
  );
}

/**
 * Players write messages only under their own name. Messages can't be changed or deleted, so that support can check
 * them. Players may add reactions and likes, and take back a like with its announcement.
 */
function mayWriteMessage(request: WriteRequest<StoredOf<'games_v1/chat'>>): boolean {
  const { playerId, path, getBefore, before, after } = request;
  const game = getBefore(documentPath('games_v1', path[1]!));
  if (!hasPlayer(game, playerId) || !maySpeak(request)) return false;
  if (!after) return before?.m_from === playerId && takesLikeBack(request, 'm_reply', 'm_likes');
  if (!leavesOwnMarks(request, 'reactions', 'm_likes')) return false;
  if (before) return changesOnly(request, 'reactions', 'm_likes');
  const message = readable(() => readChatMessage(after));
  return message?.senderId === playerId && game?.status === 'active';
}

/**
 * A drawing belongs to its artist, and other phones must be able to open it. It can't be deleted, since an opponent may
 * have to guess it.
 */
function mayWriteDrawing(request: WriteRequest<StoredOf<'drawings_v3'>>): boolean {
  const { playerId, id, before, after, getBefore } = request;
  if (before?.sid !== undefined) return mayChangeGroupDrawing(request);
  if (!after || (before && before.pid !== playerId)) return false;
  if (after.sid !== undefined) {
    // Groups return some drawings without the fields that a game needs.
    if (isForGame(before) || !isGroupDrawing(after)) return false;
  } else {
    // Galleries list all drawings with the group's id. Drawings for a game would show up there, and end the list.
    const isInGallery = after.gid && getBefore(documentPath('groups', String(after.gid)));
    if (!isForGame(after) || isInGallery) return false;
  }
  const drawing = readable(() => drawingCaptionShape.read(after));
  return drawing?.id === id && drawing.playerId === playerId && fitsBoard(drawing.meta.word.word);
}

/** A guess record is written once in each game, by the opponent whose turn it is to guess the drawing. */
function mayWriteGuess({
  id,
  playerId,
  path,
  before,
  after,
  getBefore,
}: WriteRequest<StoredOf<'drawings_v3/guess_records'>>): boolean {
  const record = after && readable(() => readGuessRecord(after));
  if (id !== playerId || !record?.gid || before?.gid === record.gid) return false;
  const game = readable(() => readGameData(getBefore(documentPath('games_v1', record.gid)) ?? {}));
  return (
    game !== undefined &&
    hasPlayer({ players: [...game.players] }, playerId) &&
    drawingToGuess(game, playerId) === path[1]
  );
}

/** True if the player is part of the game that the path belongs to. */
function playsIn(playerId: string, path: DocumentPath, get: ReadDocument): boolean {
  return hasPlayer(get(documentPath('games_v1', path[1]!)), playerId);
}

export const gameRules = {
  games_v1: {
    read: ({ playerId, data }) => data === undefined || hasPlayer(data, playerId),
    write: mayWriteGame,
  },
  'games_v1/chat': {
    read: ({ path, playerId, get }) => playsIn(playerId, path, get),
    write: mayWriteMessage,
  },
  'games_v1/chat_logs': {
    read: ({ path, playerId, get }) => playsIn(playerId, path, get),
    write: ({ id, path, playerId, getBefore }) => id === playerId && playsIn(playerId, path, getBefore),
  },
  'users/games': {
    // Phones read the opponent's list when they start a game, to see whether it exists.
    read: published.read,
    write: mayWriteGameList,
  },
  announced_games: closed,
  matchmaking: {
    read: ({ playerId, data }) => data === undefined || data.createdBy === playerId,
    write: (request) => {
      const { playerId, id, before, after } = request;
      const match = after && readable(() => readMatchData(after));
      if (before || match?.id !== id || match.createdBy !== playerId) return false;
      return !match.matched && !match.gameId && !match.opponentId && maySend(request, match.drawingKey);
    },
  },
  drawings_v3: {
    // Anyone who knows the id may see a drawing. Queries must be for a player or a group; only a group's members may
    // list all its drawings at once.
    read: ({ id, data, playerId, limit, get }) => {
      if (id !== anyId) return true;
      const members = data?.gid && get(documentPath('groups', String(data.gid)))?.memberIds;
      if (isListed(members, playerId)) return true;
      return limit <= maxListed && (data?.pid !== undefined || data?.gid !== undefined);
    },
    write: mayWriteDrawing,
  },
  'drawings_v3/guess_records': { read: published.read, write: mayWriteGuess },
  'drawings_v3/group_guess': { read: published.read, write: mayWriteOwnGuess },
} satisfies TopicRules;
