import { serverTime, type WriteMap } from '../backend/Documents';
import { Timestamp } from '../backend/Timestamp';
import { type Fields, isMissing, readMap, readText } from './fields';
import { type FieldTable, mapOf, maxLength, nullable, text, time } from './shape';
import { dateFromJson, parseTimestamp } from './times';

export const spotlightHours = 24;

/** One drawing that its player shows around for a day. */
export interface SpotlightEntry {
  readonly drawingId: string;
  readonly playerId: string;
  /** Who has seen it, with the emoji they left, or null for a plain look. */
  readonly viewers: Readonly<Record<string, string | null>>;
  readonly addedAt: Timestamp;
  readonly expiryAt: Timestamp;
}

/** What its document holds. Everybody may look, and leaves a mark. */
export const spotlightForm: FieldTable = {
  drawingId: text,
  playerId: text,
  viewers: maxLength(10_000, mapOf(nullable(text))),
  addedAt: time,
  expiryAt: time,
};

export interface SpotlightItem {
  readonly id: string;
  readonly entry: SpotlightEntry;
}

export function newSpotlightEntry(
  drawingId: string,
  playerId: string,
  now = Timestamp.now(),
): SpotlightEntry {
  const expiryAt = new Timestamp(now.seconds + spotlightHours * 3600, now.nanoseconds);
  return { drawingId, playerId, viewers: {}, addedAt: now, expiryAt };
}

export const emptySpotlightEntry: SpotlightEntry = newSpotlightEntry('', '');

export const isSpotlightLive = ({ expiryAt }: SpotlightEntry, now = Timestamp.now()): boolean =>
  expiryAt.compare(now) > 0;

function readViewers(fields: Fields): Record<string, string | null> {
  return Object.fromEntries(
    Object.entries(readMap(fields, 'viewers')).map(([playerId, reaction]) => {
      if (reaction !== null && typeof reaction !== 'string') throw new TypeError('a reaction must be a text');
      return [playerId, reaction];
    }),
  );
}

export function readSpotlightEntry(fields: Fields): SpotlightEntry {
  if (isMissing(fields.expiryAt)) throw new TypeError('"expiryAt" is missing');
  return {
    drawingId: readText(fields, 'drawingId'),
    playerId: readText(fields, 'playerId'),
    viewers: readViewers(fields),
    addedAt: parseTimestamp(fields.addedAt),
    expiryAt: dateFromJson(fields.expiryAt),
  };
}

export function spotlightEntryToJson(entry: SpotlightEntry): WriteMap {
  return {
    drawingId: entry.drawingId,
    playerId: entry.playerId,
    viewers: { ...entry.viewers },
    addedAt: serverTime(),
    expiryAt: entry.expiryAt,
  };
}

/** How many of them a player hasn't looked at yet. */
export const unseenBy = (playerId: string, items: readonly SpotlightItem[]): number =>
  items.filter(({ entry }) => !(playerId in entry.viewers)).length;
