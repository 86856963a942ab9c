import type { WriteMap } from '../backend/Documents';
import { Timestamp } from '../backend/Timestamp';
import { type CanvasData, canvasDataToJson, newCanvasData, readCanvasData } from './CanvasData';
import { type Fields, optional, readInteger, readMap, readText, readTexts } from './fields';
import { type GameSettingsData, gameSettingsToJson, readGameSettingsData } from './GameSettingsData';
import { readTime } from './readTime';
import { decodeStoredEnum } from './storedEnum';
import { newUuid } from './uuid';

/** How the game was started. */
export const gameTypes = ['unknown', 'friends', 'manual', 'recommended', 'random', 'group'] as const;
export type GameType = (typeof gameTypes)[number];

export const gameStatuses = ['unknown', 'active', 'blocked', 'deleted'] as const;
export type GameStatus = (typeof gameStatuses)[number];

/** In place of a player id: either player may act. */
export const eitherTurn = 'EITHER';

/** One game between two players. */
export interface GameData {
  readonly version: number;
  readonly id: string;
  readonly type: GameType;
  readonly createdBy: string;
  readonly createdAt: Timestamp;
  /** The last move; settings and blocking leave it alone. */
  readonly updatedAt: Timestamp;
  /** The creator first. */
  readonly players: readonly string[];
  /** The player whom the game waits for, or `eitherTurn`. */
  readonly turn: string;
  readonly canvasData: Readonly<Record<string, CanvasData>>;
  /** Drawings guessed in a row. */
  readonly streak: number;
  readonly maxStreak: number;
  readonly status: GameStatus;
  readonly gameSettingsData: GameSettingsData;
}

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

export function readGameData(fields: Fields): GameData {
  const canvases = readMap(fields, 'canvasData');
  return {
    version: readInteger(fields, 'version'),
    id: readText(fields, 'id'),
    type: decodeStoredEnum(gameTypes, fields.type),
    createdBy: readText(fields, 'createdBy'),
    createdAt: readTime(fields, 'createdAt'),
    updatedAt: readTime(fields, 'updatedAt'),
    players: readTexts(fields, 'players'),
    turn: readText(fields, 'turn'),
    canvasData: Object.fromEntries(
      Object.keys(canvases).map((playerId) => [playerId, readCanvasData(readMap(canvases, playerId))]),
    ),
    streak: optional(fields, 'currentStreak', readInteger, 0),
    maxStreak: optional(fields, 'maxStreak', readInteger, 0),
    status: decodeStoredEnum(gameStatuses, fields.status),
    gameSettingsData: readGameSettingsData(readMap(fields, 'gameSettings')),
  };
}

export function gameDataToJson(game: GameData): WriteMap {
  return {
    version: game.version,
    id: game.id,
    type: game.type,
    createdBy: game.createdBy,
    createdAt: game.createdAt,
    updatedAt: game.updatedAt,
    players: [...game.players],
    turn: game.turn,
    canvasData: Object.fromEntries(
      Object.entries(game.canvasData).map(([playerId, canvas]) => [playerId, canvasDataToJson(canvas)]),
    ),
    currentStreak: game.streak,
    maxStreak: game.maxStreak,
    status: game.status,
    gameSettings: gameSettingsToJson(game.gameSettingsData),
  };
}
