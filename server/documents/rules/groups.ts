import type { DocumentPath, StoredMap, StoredValue } from '../../../src/backend/Documents';
import { anyId, type CollectionRules } from '../AccessRules';
import { mayWriteGuesses, mayWriteSlot } from './canvases';
import { mayCollectQuest, mayCollectRace } from './collecting';
import { closed, published, type TopicRules } from './common';
import { mayWriteBlockEntry, mayWriteGroup, mayWriteInvite, mayWriteMember } from './membership';

const hasPlayer = (ids: StoredValue | undefined, playerId: string): boolean =>
  Array.isArray(ids) && ids.includes(playerId);

type ReadDocument = (path: DocumentPath) => StoredMap | undefined;

/** Whether the player belongs to the group that the path lies in. */
export function isMember(playerId: string, path: DocumentPath, get: ReadDocument): boolean {
  return hasPlayer(get(path.slice(0, 2))?.memberIds, playerId);
}

/** Read by the group's members, written by the backend alone. */
const forMembers: CollectionRules = {
  read: ({ path, playerId, get }) => isMember(playerId, path, get),
  write: () => false,
};

/** Whoever has the link of a private group sees it; no list leads there. */
const mayReadGroup: CollectionRules['read'] = ({ id, playerId, data }) =>
  id !== anyId ||
  data?.type === 'public' ||
  hasPlayer(data?.memberIds, playerId) ||
  hasPlayer(data?.invitedIds, playerId);

const forItsPlayer: CollectionRules = { read: ({ id, playerId }) => id === playerId, write: () => false };

/** Whoever is invited or looks for a group sees who plays there and how its canvases stand. */
export const groupRules = {
  groups: { read: mayReadGroup, write: mayWriteGroup },
  'groups/members': { read: published.read, write: mayWriteMember },
  'groups/invites': { read: published.read, write: mayWriteInvite },
  'groups/blocklist': { read: published.read, write: mayWriteBlockEntry },
  group_search: closed,
  'groups/slots': { read: published.read, write: mayWriteSlot },
  'groups/slots/guess_data': { read: published.read, write: mayWriteGuesses },
  'groups/group_chat': forMembers,
  'groups/chat_logs': forItsPlayer,
  'groups/quest': { read: published.read, write: mayCollectQuest },
  'groups/weeklyRace': { read: published.read, write: mayCollectRace },
  'groups/weeklyRace/rewards': forItsPlayer,
} satisfies TopicRules;
