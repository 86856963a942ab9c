import { Timestamp } from '../backend/Timestamp';
import { hour } from '../state/durations';
import { readText } from './fields';
import { type Field, mapOf, maxLength, type RecordOf, shape, text, time, timeOfWrite } from './shape';

const spotlightHours = 24;

/** A viewer's emoji, or null if they only looked. */
const reaction: Field<string | null> = {
  read: (fields, key) => (fields[key] === null ? null : readText(fields, key)),
  write: (value) => value,
};

/** A drawing that its player shows to everybody for a day. */
export const spotlightShape = shape({
  drawingId: text,
  playerId: text,
  /** Reactions by player id. Every player may look. */
  viewers: maxLength(10_000, mapOf(reaction)),
  addedAt: timeOfWrite,
  expiryAt: { ...time, maxAhead: spotlightHours * hour },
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

export const isSpotlightLive = ({ expiryAt }: SpotlightEntry): boolean =>
  expiryAt.compare(Timestamp.now()) > 0;

/** Returns the number of drawings that the player hasn't looked at yet. */
export const unseenBy = (playerId: string, items: readonly SpotlightItem[]): number =>
  items.filter(({ entry }) => !(playerId in entry.viewers)).length;
