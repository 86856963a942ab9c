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

/** Ways in which a game can be started. */
const gameTypes = ['unknown', 'friends', 'manual', 'recommended', 'random', 'group'] as const;
export type GameType = (typeof gameTypes)[number];

const gameStatuses = ['unknown', 'active', 'blocked', 'deleted'] as const;
export type GameStatus = (typeof gameStatuses)[number];

/** Used in place of a player's id if it is either player's turn. */
export const eitherTurn = 'EITHER';

/** One game between two players. */
export const gameShape = shape({
  version: integer,
  id: text,
  type: oneOf(gameTypes),
  createdBy: text,
  createdAt: time,
  /** Time of the last move. Settings and blocking don't change it. */
  updatedAt: time,
  /** Ids of both players, the creator first. */
  players: maxLength(2, texts),
  /** Id of the player whose turn it is, or `eitherTurn`. */
  turn: text,
  canvasData: maxLength(2, mapOf(nested(canvasShape))),
  /** Number of drawings guessed in a row. */
  streak: storedAs('currentStreak', withDefault(integer, 0)),
  maxStreak: withDefault(integer, 0),
  status: oneOf(gameStatuses),
  gameSettingsData: storedAs('gameSettings', nested(gameSettingsShape)),
});
export type GameData = RecordOf<typeof gameShape>;
export const { read: readGameData, write: gameDataToJson } = gameShape;

/** Returns a game that exists only in memory until its first drawing is sent. */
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
