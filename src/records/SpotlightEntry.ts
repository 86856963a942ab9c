import { Timestamp } from '../backend/Timestamp';
import { readText } from './fields';
import { type Field, mapOf, maxLength, type RecordOf, shape, text, time, timeOfWrite } from './shape';

export const spotlightHours = 24;

/** The emoji that a viewer left, or null for a plain look. */
const reaction: Field<string | null> = {
  read: (fields, key) => (fields[key] === null ? null : readText(fields, key)),
  write: (value) => value,
};

/** One drawing that its player shows around for a day. */
export const spotlightShape = shape({
  drawingId: text,
  playerId: text,
  /** By player id. Everybody may look. */
  viewers: maxLength(10_000, mapOf(reaction)),
  addedAt: timeOfWrite,
  expiryAt: time,
});
export type SpotlightEntry = RecordOf<typeof spotlightShape>;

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

/** How many of them a player hasn't looked at yet. */
export const unseenBy = (playerId: string, items: readonly SpotlightItem[]): number =>
  items.filter(({ entry }) => !(playerId in entry.viewers)).length;
