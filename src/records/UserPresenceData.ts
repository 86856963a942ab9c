import type { WriteMap } from '../backend/Documents';
import { Timestamp } from '../backend/Timestamp';
import { type Presence, presences } from './enumerations';
import type { Fields } from './fields';
import { decodeStoredEnum } from './storedEnum';
import { parseTimestamp, ServerTimestampConverter } from './times';

export interface UserPresenceData {
  readonly status: Presence;
  /** The last change; missing only while nobody has reported a presence. */
  readonly lastSeen?: Timestamp;
}

/** A presence that nobody has reported. */
export const defaultPresence: UserPresenceData = { status: 'offline' };

export function presenceNow(status: Presence, lastSeen = Timestamp.now()): UserPresenceData {
  return { status, lastSeen };
}

export function readUserPresenceData(fields: Fields): UserPresenceData {
  return {
    status: decodeStoredEnum(presences, fields.status),
    lastSeen: parseTimestamp(fields.last_seen),
  };
}

export function userPresenceDataToJson(presence: UserPresenceData): WriteMap {
  return { status: presence.status, last_seen: ServerTimestampConverter.write(presence.lastSeen) };
}
