import type { DocumentPath, StoredMap } from '../../../src/backend/Documents';
import type { CollectionRules } from '../AccessRules';
import { published, type TopicRules } from './common';

type ReadDocument = (path: DocumentPath) => StoredMap | undefined;

/** Whether the player belongs to the group that the path lies in. */
export function isMember(playerId: string, path: DocumentPath, get: ReadDocument): boolean {
  const members = get(path.slice(0, 2))?.memberIds;
  return Array.isArray(members) && members.includes(playerId);
}

/** Read by the group's members, written by the backend alone. */
const forMembers: CollectionRules = {
  read: ({ path, playerId, get }) => isMember(playerId, path, get),
  write: () => false,
};

const forItsPlayer: CollectionRules = { read: ({ id, playerId }) => id === playerId, write: () => false };

/** Whoever is invited or looks for a group sees who plays there and how its canvases stand. */
export const groupRules = {
  groups: published,
  'groups/members': published,
  'groups/invites': published,
  'groups/blocklist': published,
  'groups/slots': published,
  'groups/slots/guess_data': published,
  'groups/group_chat': forMembers,
  'groups/chat_logs': forItsPlayer,
  'groups/quest': forMembers,
  'groups/weeklyRace': forMembers,
  'groups/weeklyRace/rewards': forItsPlayer,
} satisfies TopicRules;
