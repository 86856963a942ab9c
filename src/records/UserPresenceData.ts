import { Timestamp } from '../backend/Timestamp';
import { type Presence, presences } from './enumerations';
import { oneOf, optional, type RecordOf, shape, storedAs, timeOfWrite } from './shape';

export const presenceShape = shape({
  status: oneOf(presences),
  /** The last change; missing only while nobody has reported a presence. */
  lastSeen: storedAs('last_seen', { ...optional(timeOfWrite, null), read: timeOfWrite.read }),
});
export type UserPresenceData = RecordOf<typeof presenceShape>;

/** A presence that nobody has reported. */
export const defaultPresence: UserPresenceData = { status: 'offline' };

export function presenceNow(status: Presence, lastSeen = Timestamp.now()): UserPresenceData {
  return { status, lastSeen };
}
