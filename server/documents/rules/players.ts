import type { StoredMap } from '../../../src/backend/Documents';
import { sameValue } from '../../../src/backend/shared/values';
import { Timestamp } from '../../../src/backend/Timestamp';
import { validateUserName } from '../../../src/data/players/userNames';
import { spotlightHours } from '../../../src/records/SpotlightEntry';
import { isPhotoAddress, readUserData } from '../../../src/records/UserData';
import type { CollectionRules, RuleTable, WriteRequest } from '../AccessRules';
import { completesLevel } from './progress';
import { readable } from './readable';

/** Readable by everybody who is signed in, written by the backend alone. */
export const published: CollectionRules = { read: () => true, write: () => false };

const isSignedIn: CollectionRules['read'] = ({ playerId }) => playerId !== '';

/** Documents named after their player, for that player alone. */
export const ownOnly: CollectionRules = {
  read: ({ id, playerId }) => id === playerId,
  write: ({ id, playerId }) => id === playerId,
};

/** Whether the write leaves all fields but these as they were. */
export function changesOnly({ before = {}, after = {} }: WriteRequest, ...fields: string[]): boolean {
  const keys = new Set([...Object.keys(before), ...Object.keys(after)]);
  return [...keys].every((key) => fields.includes(key) || sameValue(before[key], after[key]));
}

/** Counters, bans and the like are the backend's to write. */
const newPlayerFields = new Set([
  'id',
  'name',
  'level',
  'created_at',
  'updated_at',
  'display_name',
  'photo',
  'isVerified',
]);

const isText = (value: unknown, longest: number): value is string =>
  typeof value === 'string' && value.length <= longest;

function isPhotoOf(playerId: string, photo: unknown): boolean {
  return photo === undefined || photo === '' || (isText(photo, 2000) && isPhotoAddress(photo, playerId));
}

function isNewPlayer({ playerId, after = {} }: WriteRequest): boolean {
  return (
    Object.keys(after).every((field) => newPlayerFields.has(field)) &&
    after.id === playerId &&
    after.level === 0 &&
    after.isVerified === false &&
    isText(after.name, 28) &&
    after.name === after.name.toLowerCase() &&
    validateUserName(after.name) === undefined
  );
}

/** Levels are reached one at a time. */
function mayWriteUser(request: WriteRequest): boolean {
  const { id, playerId, before, after } = request;
  if (id !== playerId || !after || !isPhotoOf(playerId, after.photo)) return false;
  const shown = [after.display_name, after.title, after.badge];
  if (!shown.every((text) => isText(text ?? '', 100)) || !readable(() => readUserData(after))) return false;
  if (!before) return isNewPlayer(request);
  const levels = Number(after.level ?? 0) - Number(before.level ?? 0);
  return (
    (levels === 0 || (levels === 1 && completesLevel(request))) &&
    changesOnly(request, 'photo', 'display_name', 'updated_at', 'level', 'title', 'badge')
  );
}

const dayMillis = spotlightHours * 3_600_000;

/** Owners show and withdraw their drawings; everybody else leaves only their own mark. */
function mayWriteSpotlight(request: WriteRequest): boolean {
  const { id, playerId, before, after, now, getAfter } = request;
  if (before && before.playerId !== playerId) return after !== undefined && leavesOwnMark(request);
  if (!after) return true;
  if (before && changesOnly(request, 'viewers')) return leavesOwnMark(request);
  const expiryAt = after.expiryAt instanceof Timestamp ? after.expiryAt.toMillis() : Number.NaN;
  return (
    after.playerId === playerId &&
    after.drawingId === id &&
    getAfter(['drawings_v3', id])?.pid === playerId &&
    // Phones' clocks differ a little.
    expiryAt <= now.toMillis() + dayMillis + 600_000
  );
}

function leavesOwnMark(request: WriteRequest): boolean {
  const viewers = (document: StoredMap | undefined) => (document?.viewers ?? {}) as StoredMap;
  const mark = viewers(request.after)[request.playerId];
  const others = { before: viewers(request.before), after: viewers(request.after) };
  return (
    changesOnly(request, 'viewers') &&
    (mark === null || isText(mark, 32)) &&
    changesOnly({ ...request, ...others }, request.playerId)
  );
}

export const playerRules: RuleTable = {
  users: { indexes: [['name'], ['display_name'], ['level']], read: isSignedIn, write: mayWriteUser },
  private_user: {
    read: ownOnly.read,
    write: (request) => ownOnly.write(request) && changesOnly(request, 'featureData'),
  },
  'private_user/events': {
    read: ({ path, playerId }) => path[1] === playerId,
    write: ({ path, playerId }) => path[1] === playerId,
  },
  presence: { ...published, indexes: [['last_seen']] },
  spotlight: { indexes: [['playerId'], ['expiryAt']], read: isSignedIn, write: mayWriteSpotlight },
  support_incidents: {
    read: () => false,
    write: ({ playerId, before, after }) =>
      !before && after?.createdBy === playerId && after.playerId === playerId,
  },
  player_cohorts: { read: ownOnly.read, write: () => false },
  heartbeats: ownOnly,
};
