import { sameValue } from '../../../src/backend/local/values';
import type { CollectionRules, RuleTable, WriteRequest } from '../AccessRules';

/** Readable by everybody who is signed in, written by the backend alone. */
export const published: CollectionRules = { read: () => true, write: () => false };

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

/** Level, counters, bans and the like are the backend's to write. */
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

export const playerRules: RuleTable = {
  users: {
    indexes: [['name'], ['level']],
    read: () => true,
    write: (request) => {
      const { id, playerId, before, after } = request;
      if (id !== playerId || !after) return false;
      if (before) return changesOnly(request, 'photo', 'display_name', 'updated_at');
      const isPlain = Object.keys(after).every((field) => newPlayerFields.has(field));
      return isPlain && after.id === playerId && after.level === 0 && after.isVerified === false;
    },
  },
  'users/games': {
    read: ({ path, playerId }) => path[1] === playerId,
    write: ({ path, playerId }) => path[1] === playerId,
  },
  private_user: ownOnly,
  'private_user/events': {
    read: ({ path, playerId }) => path[1] === playerId,
    write: ({ path, playerId }) => path[1] === playerId,
  },
  presence: published,
  player_cohorts: { read: ownOnly.read, write: () => false },
  inventory: ownOnly,
  heartbeats: ownOnly,
};
