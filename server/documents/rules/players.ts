import { validateUserName } from '../../../src/data/players/userNames';
import { isPhotoAddress, readUserData } from '../../../src/records/UserData';
import type { WriteRequest } from '../AccessRules';
import { changesOnly, closed, isText, ownOnly, published, type TopicRules } from './common';
import { completesLevel, hasEarnedShown } from './progress';
import { readable } from './readable';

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
  if (!hasEarnedShown(request)) return false;
  const levels = Number(after.level ?? 0) - Number(before.level ?? 0);
  return (
    (levels === 0 || (levels === 1 && completesLevel(request))) &&
    changesOnly(request, 'photo', 'display_name', 'updated_at', 'level', 'title', 'badge')
  );
}

export const playerRules = {
  users: { read: published.read, write: mayWriteUser },
  private_user: {
    read: ownOnly.read,
    write: (request) => ownOnly.write(request) && changesOnly(request, 'featureData'),
  },
  presence: published,
  player_cohorts: { read: ownOnly.read, write: closed.write },
  heartbeats: ownOnly,
  push_tokens: closed,
  canvas_deadlines: closed,
  present_goals: closed,
  deletion_requests: closed,
} satisfies TopicRules;
