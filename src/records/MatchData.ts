import { Timestamp } from '../backend/Timestamp';
import { boolean, optional, type RecordOf, shape, text, time } from './shape';

/** A player's request for a new opponent, sent with the first drawing. The backend matches these requests. */
export const matchShape = shape({
  id: text,
  createdBy: text,
  drawingKey: text,
  createdAt: time,
  matched: boolean,
  opponentId: optional(text, null),
  gameId: optional(text, null),
});
export type MatchData = RecordOf<typeof matchShape>;
export const { read: readMatchData, write: matchDataToJson } = matchShape;

export function newMatchData(id: string, creatorId: string, drawingKey: string): MatchData {
  return { id, createdBy: creatorId, drawingKey, createdAt: Timestamp.now(), matched: false };
}
