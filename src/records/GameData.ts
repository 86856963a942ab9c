import { Timestamp } from '../backend/Timestamp';
import { canvasShape, newCanvasData } from './CanvasData';
import { gameSettingsShape } from './GameSettingsData';
import {
  integer,
  mapOf,
  maxLength,
  nested,
  oneOf,
  type RecordOf,
  shape,
  storedAs,
  text,
  texts,
  time,
  withDefault,
} from './shape';
import { newUuid } from './uuid';

/** How the game was started. */
export const gameTypes = ['unknown', 'friends', 'manual', 'recommended', 'random', 'group'] as const;
export type GameType = (typeof gameTypes)[number];

export const gameStatuses = ['unknown', 'active', 'blocked', 'deleted'] as const;
export type GameStatus = (typeof gameStatuses)[number];

/** In place of a player id: either player may act. */
export const eitherTurn = 'EITHER';

/** One game between two players. */
export const gameShape = shape({
  version: integer,
  id: text,
  type: oneOf(gameTypes),
  createdBy: text,
  createdAt: time,
  /** The last move; settings and blocking leave it alone. */
  updatedAt: time,
  /** The creator first. */
  players: maxLength(2, texts),
  /** The player whom the game waits for, or `eitherTurn`. */
  turn: text,
  canvasData: maxLength(2, mapOf(nested(canvasShape))),
  /** Drawings guessed in a row. */
  streak: storedAs('currentStreak', withDefault(integer, 0)),
  maxStreak: withDefault(integer, 0),
  status: oneOf(gameStatuses),
  gameSettingsData: storedAs('gameSettings', nested(gameSettingsShape)),
});
export type GameData = RecordOf<typeof gameShape>;
export const { read: readGameData, write: gameDataToJson } = gameShape;

/** A game that exists only in memory until its first drawing is sent. */
export function newGameData(creatorId: string, opponentId: string, type: GameType): GameData {
  const now = Timestamp.now();
  return {
    version: 0,
    id: newUuid(),
    type,
    createdBy: creatorId,
    createdAt: now,
    updatedAt: now,
    players: [creatorId, opponentId],
    turn: creatorId,
    canvasData: { [creatorId]: newCanvasData('draw'), [opponentId]: newCanvasData('wait') },
    streak: 0,
    maxStreak: 0,
    status: 'active',
    gameSettingsData: {
      chatMuteSettings: { [creatorId]: true, [opponentId]: true },
      gameArchiveSettings: { [creatorId]: false, [opponentId]: false },
    },
  };
}
