import { Timestamp } from '../backend/Timestamp';
import { type Presence, presences } from './enumerations';
import { oneOf, optional, type RecordOf, shape, storedAs, timeOfWrite } from './shape';

export const presenceShape = shape({
  status: oneOf(presences),
  /** Time of the last change. Undefined only if the player has never been online. */
  lastSeen: storedAs('last_seen', { ...optional(timeOfWrite, null), read: timeOfWrite.read }),
});
export type UserPresenceData = RecordOf<typeof presenceShape>;

/** Presence of a player who has never been online. */
export const defaultPresence: UserPresenceData = { status: 'offline' };

export function presenceNow(status: Presence, lastSeen = Timestamp.now()): UserPresenceData {
  return { status, lastSeen };
}
