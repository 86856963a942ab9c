import type { StoredMap, StoredValue } from '../../../src/backend/Documents';
import { sameValue } from '../../../src/backend/shared/values';
import { Timestamp } from '../../../src/backend/Timestamp';
import { joiningLevel } from '../../../src/data/groups/groupLimits';
import { isGroupMember, joinRefusal } from '../../../src/data/groups/membershipRules';
import { groupSearchShape } from '../../../src/records/backendRecords';
import { collectionPath, documentPath } from '../../../src/records/documentPath';
import { readInteger, readText, readTexts } from '../../../src/records/fields';
import { type Group, groupShape } from '../../../src/records/groups/Group';
import { groupBlockEntryShape } from '../../../src/records/groups/GroupMember';
import { where } from '../../../src/records/where';
import { hour } from '../../../src/state/durations';
import type { OpenCommit } from '../../documents/Commits';
import { isListed } from '../../documents/rules/common';
import { readable } from '../../documents/rules/readable';
import { isRobot } from '../../robots/robotList';
import { argumentsOf, forJson, listResponse } from '../callData';
import type { Call, FunctionTopic, Reacting } from '../Functions';

const maxResults = 50;
/** The time of the last activity is updated once an hour at most, to save writes. */
const activityStep = hour;

const wordsOf = (name: string): string[] =>
  name
    // Accents that were typed after their letters would end the words.
    .normalize()
    .toLowerCase()
    .split(/[^\p{L}\p{N}]+/u)
    .filter(Boolean);

/** Returns all prefixes of all words. */
const termsOf = (name: string): string[] => [
  ...new Set(wordsOf(name).flatMap((word) => [...word].map((_, at) => [...word].slice(0, at + 1).join('')))),
];

/** Keeps a search entry for each public group. Private groups have none, so they can't be found. */
function list({ path, before, after, documents }: Reacting<'groups'>): void {
  const entry = documentPath('group_search', path[1]!);
  if (after?.type !== 'public') {
    if (before?.type === 'public') documents.delete(entry);
    return;
  }
  const known = documents.get(entry);
  const changedAt = after.updatedAt instanceof Timestamp ? after.updatedAt.toMillis() : 0;
  const activeAt = Math.max(changedAt, Number(known?.activeAt ?? 0));
  const terms = termsOf(String(after.name));
  // Compares the terms, not the names, since an earlier release may have split the name otherwise.
  const isSame = known && sameValue(known.terms, terms) && activeAt - Number(known.activeAt) < activityStep;
  if (!isSame) documents.set(entry, groupSearchShape.write({ terms, activeAt }));
}

/** Updates a group's last activity when a player has a turn. Robots don't count. */
function noteActivity({ path, after, documents }: Reacting<'groups/slots'>): void {
  const playerId = String(after?.turn ?? '');
  if (playerId === '' || isRobot(playerId)) return;
  const entry = documentPath('group_search', path[1]!);
  const known = documents.get(entry);
  const activeAt = documents.now.toMillis();
  if (known && activeAt - Number(known.activeAt) >= activityStep) documents.update(entry, { activeAt });
}

const groupsOf = (documents: OpenCommit, ids: readonly string[]): StoredMap[] =>
  ids.flatMap((id) => documents.get(documentPath('groups', id)) ?? []);

/** Leaves out whom else the group has invited or removed, and members' settings. There may be thousands of them. */
function forPlayer(group: StoredMap, playerId: string): StoredMap {
  const own = (ids: StoredValue | undefined) => (isListed(ids, playerId) ? [playerId] : []);
  const { invitedIds, bannedIds } = group;
  return { ...group, invitedIds: own(invitedIds), bannedIds: own(bannedIds), settings: null };
}

const answer = ({ playerId }: Call, groups: readonly StoredMap[]): string =>
  listResponse(
    groups.map((group) => forJson(forPlayer(group, playerId), ({ seconds }) => ({ _seconds: seconds }))),
  );

/** Finds groups by the beginnings of words in their names. All words of the text must match. */
function onSearchGroups(call: Call): string {
  const { name, limit } = argumentsOf(call, (fields) => ({
    name: readText(fields, 'name').slice(0, 28),
    limit: Math.min(Math.max(readInteger(fields, 'limit'), 1), maxResults),
  }));
  // Only a part of the names with the first word is read, so that is the longest one, which the fewest have.
  const [first, ...others] = wordsOf(name).sort((one, other) => other.length - one.length);
  if (!first) return answer(call, []);
  const found = call.documents
    .query({
      collection: collectionPath('group_search'),
      where: [where('group_search', 'terms', 'array-contains', first)],
      limit: others.length > 0 ? 10 * maxResults : limit,
    })
    .filter(({ data }) => others.every((word) => groupSearchShape.read(data).terms.includes(word)))
    .slice(0, limit);
  const ids = found.map(({ id }) => id);
  return answer(call, groupsOf(call.documents, ids));
}

/** Recommends groups that the player can join: those with friends first, then the most recently active ones. */
function recommendedGroups(call: Call): string {
  const { accounts, documents, playerId } = call;
  const { excludedGroups, fbFriends, count } = argumentsOf(call, (fields) => ({
    excludedGroups: readTexts(fields, 'excludedGroups').slice(0, 500),
    fbFriends: readTexts(fields, 'fbFriends').slice(0, 500),
    count: Math.min(Math.max(readInteger(fields, 'count'), 1), maxResults),
  }));
  // Newcomers see what they can join after their first level.
  const level = Math.max(Number(documents.get(documentPath('users', playerId))?.level ?? 0), joiningLevel);
  const friends = Object.values(accounts.playersOf('facebook.com', fbFriends));
  const active = documents
    .query({
      collection: collectionPath('group_search'),
      orderBy: [{ field: ['activeAt'], descending: true }],
      limit: excludedGroups.length + 4 * count,
    })
    .map(({ id }) => id)
    .filter((id) => !excludedGroups.includes(id));
  /** Tells players who were removed from those who have declined an invitation, and may still join. */
  const blockEntryIn = ({ id, bannedIds }: Group) => {
    const entry = bannedIds.includes(playerId)
      ? documents.get(documentPath('groups/blocklist', id, playerId))
      : undefined;
    return entry && readable(() => groupBlockEntryShape.read(entry));
  };
  const mayJoin = (group: Group) =>
    !isGroupMember(group, playerId) &&
    !joinRefusal(group, { playerId, level, isBelowLimit: true, blockEntry: blockEntryIn(group) });
  const open = groupsOf(documents, active.slice(0, 4 * count)).flatMap((stored) => {
    const group = readable(() => groupShape.read(stored));
    return group && mayJoin(group)
      ? [{ stored, hasFriend: friends.some((id) => isGroupMember(group, id)) }]
      : [];
  });
  open.sort((one, other) => Number(other.hasFriend) - Number(one.hasFriend));
  return answer(
    call,
    open.slice(0, count).map(({ stored }) => stored),
  );
}

export const findingGroups: FunctionTopic = {
  callables: { onSearchGroups, recommendedGroups },
  reactions: [
    { on: 'groups', run: list },
    { on: 'groups/slots', run: noteActivity },
  ],
};
