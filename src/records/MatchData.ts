import type { WriteMap } from '../backend/Documents';
import { Timestamp } from '../backend/Timestamp';
import { type Fields, optional, readBoolean, readText } from './fields';
import { readTime } from './readTime';

/** A wish to play with somebody new, made together with the first drawing. The backend pairs the wishes. */
export interface MatchData {
  readonly id: string;
  readonly createdBy: string;
  readonly drawingKey: string;
  readonly createdAt: Timestamp;
  readonly matched: boolean;
  readonly opponentId?: string;
  readonly gameId?: string;
}

export function newMatchData(id: string, creatorId: string, drawingKey: string): MatchData {
  return { id, createdBy: creatorId, drawingKey, createdAt: Timestamp.now(), matched: false };
}

export function readMatchData(fields: Fields): MatchData {
  const opponentId = optional(fields, 'opponentId', readText, undefined);
  const gameId = optional(fields, 'gameId', readText, undefined);
  return {
    id: readText(fields, 'id'),
    createdBy: readText(fields, 'createdBy'),
    drawingKey: readText(fields, 'drawingKey'),
    createdAt: readTime(fields, 'createdAt'),
    matched: readBoolean(fields, 'matched'),
    ...(opponentId !== undefined && { opponentId }),
    ...(gameId !== undefined && { gameId }),
  };
}

export function matchDataToJson(match: MatchData): WriteMap {
  return {
    id: match.id,
    createdBy: match.createdBy,
    drawingKey: match.drawingKey,
    createdAt: match.createdAt,
    matched: match.matched,
    opponentId: match.opponentId ?? null,
    gameId: match.gameId ?? null,
  };
}
