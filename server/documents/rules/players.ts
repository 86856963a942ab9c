import { validateUserName } from '../../../src/data/players/userNames';
import type { StoredOf } from '../../../src/records/collections';
import { isPhotoAddress } from '../../../src/records/UserData';
import { anyId, type WriteRequest } from '../AccessRules';
import { changesOnly, closed, isText, maxListed, ownOnly, type TopicRules } from './common';
import { completesLevel, hasEarnedShown } from './progress';

/** Fields of a new player's record. All others, such as counters and bans, are written by the backend. */
const newPlayerFields: ReadonlySet<string> = new Set<keyof StoredOf<'users'>>([
  'id',
  'name',
  'level',
  'created_at',
  'updated_at',
  'display_name',
  'photo',
  'isVerified',
]);

/** The photo must be the player's own. An older one from elsewhere may stay, but is never shown. */
function keepsPhotoSound({ playerId, before, after }: WriteRequest<StoredOf<'users'>>): boolean {
  const photo = after?.photo;
  if (photo === undefined || photo === '' || photo === before?.photo) return true;
  return isText(photo, 2000) && isPhotoAddress(photo, playerId);
}

function isNewPlayer({ playerId, after = {} }: WriteRequest<StoredOf<'users'>>): boolean {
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

/** Players may change only their own record, and gain one level at a time. */
function mayWriteUser(request: WriteRequest<StoredOf<'users'>>): boolean {
  const { id, playerId, before, after } = request;
  if (id !== playerId || !after || !keepsPhotoSound(request)) return false;
  if (!before) return isNewPlayer(request);
  if (!hasEarnedShown(request)) return false;
  const levels = Number(after.level ?? 0) - Number(before.level ?? 0);
  return (
    (levels === 0 || (levels === 1 && completesLevel(request))) &&
    changesOnly(request, 'photo', 'photo_updated_at', 'display_name', 'updated_at', 'level', 'title', 'badge')
  );
}

export const playerRules = {
  users: { read: ({ id, limit }) => id !== anyId || limit <= maxListed, write: mayWriteUser },
  private_user: {
    read: ownOnly.read,
    write: (request) => ownOnly.write(request) && changesOnly(request, 'featureData'),
  },
  presence: { read: ({ id }) => id !== anyId, write: closed.write },
  player_cohorts: { read: ownOnly.read, write: closed.write },
  heartbeats: ownOnly,
  player_search: closed,
  push_tokens: closed,
  canvas_deadlines: closed,
  present_goals: closed,
  'robots/plans': closed,
  deletion_requests: closed,
} satisfies TopicRules;
