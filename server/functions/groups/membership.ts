import { BackendError } from '../../../src/backend/BackendError';
import { arrayRemove, type DocumentPath } from '../../../src/backend/Documents';
import { firstCanvases, newCanvas } from '../../../src/data/groups/canvasRules';
import { maxGroups } from '../../../src/data/groups/groupLimits';
import { isGroupMember, roleIn } from '../../../src/data/groups/membershipRules';
import { announcedInviteShape } from '../../../src/records/backendRecords';
import { collectionPath, documentPath } from '../../../src/records/documentPath';
import type { GroupDetailsChangeType } from '../../../src/records/enumerations';
import { type Group, groupShape } from '../../../src/records/groups/Group';
import { groupBlockEntryShape, groupInviteShape } from '../../../src/records/groups/GroupMember';
import { groupSlotShape } from '../../../src/records/groups/GroupSlot';
import { where } from '../../../src/records/where';
import { week } from '../../../src/state/durations';
import type { OpenCommit } from '../../documents/Commits';
import { readable } from '../../documents/rules/readable';
import { isRobot } from '../../robots/robotList';
import type { FunctionTopic, Reacting } from '../Functions';
import { nameOf } from '../nameOf';
import { playTogether } from '../playTogether';
import { clearGroup } from './clearGroup';
import { postGroupEvent, sendInboxMessage } from './news';

const asGroup = (data: object | undefined): Group | undefined =>
  data && readable(() => groupShape.read(data));

/** Returns the group that a document belongs to. */
const groupOf = (documents: OpenCommit, path: DocumentPath): Group | undefined =>
  asGroup(documents.get(documentPath('groups', path[1]!)));

/** Updates other documents after a change to a group, and tells its members. */
function followGroup({ path, before, after, documents, files }: Reacting<'groups'>): void {
  const [old, group] = [asGroup(before), asGroup(after)];
  if (!after) {
    clearGroup(documents, path[1]!);
    files.remove(`groups/${path[1]}.png`);
    for (const playerId of old?.memberIds ?? []) {
      if (old && !old.ownerIds.includes(playerId)) {
        sendInboxMessage(documents, playerId, 'groupDeleted', { groupId: old.id, groupName: old.name });
      }
    }
  } else if (group && !before) {
    refuseTooMany(documents, group, group.creator);
    hangFirstCanvases(documents, group.id);
    postGroupEvent(documents, group.id, 'groupCreated', { name: group.name });
  } else if (group && old) {
    for (const playerId of group.memberIds) {
      if (isGroupMember(old, playerId)) tellRole(documents, old, group, playerId);
      else welcome(documents, old, group, playerId);
    }
    for (const playerId of old.memberIds) {
      if (!isGroupMember(group, playerId)) sayGoodbye(documents, group, playerId);
    }
    tellDetails(documents, old, group);
  }
}

function hangFirstCanvases(documents: OpenCommit, groupId: string): void {
  for (let count = 0; count < firstCanvases; count++) {
    const canvas = newCanvas(groupId);
    documents.set(documentPath('groups/slots', groupId, canvas.id), groupSlotShape.write(canvas));
  }
}

/**
 * Refuses a group above the player's limit. The phone checks that as well, but two phones of a player may join two
 * groups at the same time.
 */
function refuseTooMany(documents: OpenCommit, { type }: Group, playerId: string): void {
  if (isRobot(playerId)) return;
  const level = Number(documents.get(documentPath('users', playerId))?.level ?? 0);
  const groups = documents.query({
    collection: collectionPath('groups'),
    where: [where('groups', 'memberIds', 'array-contains', playerId), where('groups', 'type', '==', type)],
  });
  if (groups.length > maxGroups(type, level)) {
    throw new BackendError('permission-denied', `Already in as many ${type} groups as possible`, 'limit');
  }
}

function welcome(documents: OpenCommit, old: Group, group: Group, playerId: string): void {
  refuseTooMany(documents, group, playerId);
  // Players with an invitation are announced by `followInvite`, together with the inviter.
  if (!old.invitedIds.includes(playerId))
    postGroupEvent(documents, group.id, 'groupPlayerJoined', { playerId });
}

function sayGoodbye(documents: OpenCommit, group: Group, playerId: string): void {
  const entry = documents.get(documentPath('groups/blocklist', group.id, playerId));
  const kickerId = entry && readable(() => groupBlockEntryShape.read(entry))?.blockedBy;
  if (group.bannedIds.includes(playerId) && kickerId) {
    postGroupEvent(documents, group.id, 'groupPlayerKicked', { playerId, kickerId });
    sendInboxMessage(documents, playerId, 'playerKicked', { groupId: group.id, groupName: group.name });
  } else postGroupEvent(documents, group.id, 'groupPlayerLeft', { playerId });
}

function tellRole(documents: OpenCommit, old: Group, group: Group, playerId: string): void {
  const role = roleIn(group, playerId);
  if (role === roleIn(old, playerId)) return;
  // When an owner's account was deleted, the new owner's member document still has the old role.
  const member = documentPath('groups/members', group.id, playerId);
  const stored = documents.get(member);
  if (stored && stored.role !== role) documents.update(member, { role });
  // Robots hand a group that they have inherited to a person at once.
  if (role === 'owner' && !isRobot(playerId))
    postGroupEvent(documents, group.id, 'groupPlayerPromotedToOwner', { playerId });
  if (role === 'moderator')
    postGroupEvent(documents, group.id, 'groupPlayerPromotedToModerator', { playerId });
}

function tellDetails(documents: OpenCommit, old: Group, group: Group): void {
  const playerId = group.infoUpdatedBy;
  if (!playerId) return;
  const changes: ReadonlyArray<readonly [GroupDetailsChangeType, boolean]> = [
    ['name', old.name !== group.name],
    ['description', old.description !== group.description],
    ['info', old.minLevelToJoin !== group.minLevelToJoin || old.photo !== group.photo],
  ];
  for (const [detail, isNew] of changes) {
    if (isNew)
      postGroupEvent(documents, group.id, 'groupDetailsUpdated', { playerId, detail, name: group.name });
  }
}

/** More groups than anybody may be in. */
const maxAnnounced = 20;

/**
 * Returns true once a week for each group and player, unless the player joins in between. Otherwise anyone could flood
 * others with notifications by withdrawing an invitation and sending it again, or by founding ever more groups.
 */
function mayAnnounce(documents: OpenCommit, groupId: string, playerId: string): boolean {
  const path = announcementPath(groupId, playerId);
  const weekAgo = documents.now.toMillis() - week;
  const latest = documents
    .query({
      collection: collectionPath('announced_invites'),
      where: [where('announced_invites', 'playerId', '==', playerId)],
    })
    .filter(({ data }) => announcedInviteShape.read(data).at.toMillis() > weekAgo);
  if (latest.length >= maxAnnounced || latest.some(({ id }) => id === path.at(-1))) return false;
  documents.set(path, announcedInviteShape.write({ playerId, at: documents.now }));
  return true;
}

const announcementPath = (groupId: string, playerId: string) =>
  documentPath('announced_invites', `${groupId}.${playerId}`);

/** Open invitations that a group may have, whoever has sent them. Players may have hundreds of friends. */
const usualInvites = 500;
/** When there are more, no member may send another one who has sent this many of them. */
const maxOwnInvites = 10;

/** Refuses an invitation if its sender would otherwise fill the group's list, so that nobody else could be invited. */
function refuseFlood(documents: OpenCommit, { id, invitedIds }: Group, inviterId: string): void {
  if (invitedIds.length <= usualInvites) return;
  const own = documents.query({
    collection: collectionPath('groups/invites', id),
    where: [where('groups/invites', 'invitedBy', '==', inviterId)],
    limit: maxOwnInvites + 1,
  });
  if (own.length > maxOwnInvites) {
    throw new BackendError('resource-exhausted', 'The player has invited too many to this group');
  }
}

/** Announces an invitation when it is sent and when it is accepted. */
function followInvite({ path, before, after, documents, notify }: Reacting<'groups/invites'>): void {
  const playerId = path[3]!;
  const group = groupOf(documents, path);
  const invite = readable(() => groupInviteShape.read(after ?? before));
  if (!group || !invite) return;
  const groupId = group.id;
  if (after) {
    refuseFlood(documents, group, invite.invitedBy);
    if (playTogether(documents, invite.invitedBy, playerId, 'blocked')) {
      throw new BackendError('permission-denied', 'One of the players has blocked the other', 'blocked');
    }
    if (!mayAnnounce(documents, groupId, playerId)) return;
    const news = { groupId, invitedBy: invite.invitedBy };
    sendInboxMessage(documents, playerId, 'groupInvite', news);
    const body = `${nameOf(documents, invite.invitedBy)} invites you to ${group.name}!`;
    notify(playerId, { title: 'Scrawlix Me', body, data: { groupId } });
    return;
  }
  if (!isGroupMember(group, playerId)) {
    strike(documents, group, 'invitedIds', playerId);
    return;
  }
  documents.delete(announcementPath(groupId, playerId));
  if (!isGroupMember(group, invite.invitedBy)) {
    postGroupEvent(documents, groupId, 'groupPlayerJoined', { playerId });
  } else {
    const names = { inviterId: invite.invitedBy, inviteeId: playerId };
    postGroupEvent(documents, groupId, 'groupPlayerAdded', names);
  }
}

/**
 * Removed players up to whom a group also remembers who has declined an invitation. Otherwise a member and their guests
 * could fill the list, and nobody could be removed any more.
 */
const maxDeclined = 1000;

function followBlocklist({ path, after, documents }: Reacting<'groups/blocklist'>): void {
  const group = groupOf(documents, path);
  if (!group) return;
  if (!after) strike(documents, group, 'bannedIds', path[3]!);
  else if (after.type === 'rejected' && group.bannedIds.length > maxDeclined) documents.delete(path);
}

/**
 * Removes a player from a list of the group. When an account is deleted, its invitations and blocklist entries are,
 * and the lists must not keep the player's id.
 */
function strike(
  documents: OpenCommit,
  group: Group,
  list: 'invitedIds' | 'bannedIds',
  playerId: string,
): void {
  if (group[list].includes(playerId)) {
    documents.update(documentPath('groups', group.id), { [list]: arrayRemove(playerId) });
  }
}

export const membership: FunctionTopic = {
  reactions: [
    { on: 'groups', run: followGroup },
    { on: 'groups/invites', run: followInvite },
    { on: 'groups/blocklist', run: followBlocklist },
  ],
};
