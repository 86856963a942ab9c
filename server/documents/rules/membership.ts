import { sameValue } from '../../../src/backend/shared/values';
import {
  groupCreationPrice,
  groupNameLengths,
  highestMinLevel,
  maxDescriptionLength,
} from '../../../src/data/groups/groupLimits';
import {
  idLists,
  isGroupAdmin,
  isGroupMember,
  joinRefusal,
  mayChangeMembership,
  mayFound,
  membershipIn,
  membershipsIn,
  withMemberships,
} from '../../../src/data/groups/membershipRules';
import type { StoredOf } from '../../../src/records/collections';
import { documentPath } from '../../../src/records/documentPath';
import { type Group, groupShape } from '../../../src/records/groups/Group';
import {
  groupBlockEntryShape,
  groupInviteShape,
  groupMemberShape,
} from '../../../src/records/groups/GroupMember';
import { readPrivateUserData } from '../../../src/records/PrivateUserData';
import { storageScheme } from '../../../src/records/UserData';
import { isRobot } from '../../robots/robotList';
import type { CollectionRules, WriteRequest } from '../AccessRules';
import { changesOnly } from './common';
import { coinsSpent } from './inventory';
import { readable } from './readable';

type Look = WriteRequest['getBefore'];

const groupIn = (data: object | undefined): Group | undefined =>
  data && readable(() => groupShape.read(data));

const levelOf = (playerId: string, get: Look): number =>
  Number(get(documentPath('users', playerId))?.level ?? 0);

const details = ['name', 'description', 'photo', 'minLevelToJoin', 'infoUpdatedBy'] as const;

function areDetailsSound(group: Group, playerId: string): boolean {
  const { id, name, description, photo, minLevelToJoin, infoUpdatedBy } = group;
  return (
    name.trim() !== '' &&
    name.length <= groupNameLengths.max &&
    description.length <= maxDescriptionLength &&
    (photo === '' || photo === `${storageScheme}groups/${id}.png`) &&
    minLevelToJoin >= 1 &&
    minLevelToJoin <= highestMinLevel &&
    infoUpdatedBy === playerId
  );
}

/** True if the price of the group is paid in the same write. */
function isPaid(request: WriteRequest, type: Group['type']): boolean {
  const { playerId, getBefore, getAfter } = request;
  const createdIn = (get: Look) => {
    const data = get(documentPath('private_user', playerId));
    return (data && readPrivateUserData(data).featureData?.privateGroupsCreated) ?? 0;
  };
  const created = createdIn(getBefore);
  const price = groupCreationPrice(type, created);
  return (
    (price === 0 || coinsSpent(request) >= price) && (type !== 'private' || createdIn(getAfter) > created)
  );
}

function isNewGroup(request: WriteRequest, group: Group): boolean {
  const { id, playerId, getBefore } = request;
  const { memberIds, ownerIds, moderatorIds, invitedIds, bannedIds, stats } = group;
  const counters = [group.currentStreak, group.maxStreak, group.guessCount, ...Object.values(stats)];
  return (
    group.id === id &&
    // Otherwise a player could keep robots from opening their next group for newcomers.
    !isRobot(id) &&
    group.creator === playerId &&
    sameValue([...memberIds], [playerId]) &&
    sameValue([...ownerIds], [playerId]) &&
    [moderatorIds, invitedIds, bannedIds].every((ids) => ids.length === 0) &&
    counters.every((count) => !count) &&
    areDetailsSound(group, playerId) &&
    mayFound(group.type, levelOf(playerId, getBefore)) &&
    readable(() => isPaid(request, group.type)) === true
  );
}

const haveSame = (ids: readonly string[], others: readonly string[]): boolean =>
  sameValue([...ids].sort(), [...others].sort());

/** Most memberships changed at once. Normally it is one; only expired invitations are removed together. */
const maxSteps = 200;

/** True if the player may make all changes of memberships in this write. */
function areStepsAllowed(request: WriteRequest, before: Group, after: Group): boolean {
  const { playerId, getBefore, getAfter } = request;
  const [old, next] = [membershipsIn(before), membershipsIn(after)];
  const people = new Set([...old.keys(), ...next.keys()]);
  const moved = [...people].filter((id) => old.get(id) !== next.get(id));
  const moves = new Map(moved.map((id) => [id, next.get(id) ?? 'outsider'] as const));
  // Owners and moderators are in two lists. Nobody may strike them from only one.
  const whole = withMemberships(before, moves);
  return (
    moved.length <= maxSteps &&
    idLists.every((list) => haveSame(after[list], whole[list])) &&
    [...moves].every(([id, to]) => {
      const path = documentPath('groups/invites', before.id, id);
      // Without its date, an invitation would never expire, and the list could be filled up for ever.
      if (to === 'invited' && !getAfter(path)) return false;
      const invite = getBefore(path);
      const read = invite && readable(() => groupInviteShape.read(invite));
      if (!mayChangeMembership(before, playerId, id, to, read)) return false;
      return (
        id !== playerId || !isGroupMember(after, id) || isGroupMember(before, id) || mayJoin(request, before)
      );
    })
  );
}

/** True if the player may join this group. The limit of groups per player is checked by a reaction. */
function mayJoin({ playerId, getBefore }: WriteRequest, group: Group): boolean {
  const entry = getBefore(documentPath('groups/blocklist', group.id, playerId));
  const blockEntry = entry && groupBlockEntryShape.read(entry);
  const level = levelOf(playerId, getBefore);
  return joinRefusal(group, { playerId, level, isBelowLimit: true, blockEntry }) === undefined;
}

const keepsOthersSettings = (playerId: string, before: Group, after: Group): boolean =>
  (['chatMuteSettings', 'groupArchiveSettings'] as const).every((setting) => {
    const others = (group: Group) => ({ ...group.settings?.[setting], [playerId]: true });
    return sameValue(others(before), others(after));
  });

export function mayWriteGroup(request: WriteRequest<StoredOf<'groups'>>): boolean {
  const { playerId, before, after, now } = request;
  const [old, next] = [groupIn(before), groupIn(after)];
  if (!after) {
    if (!old) return false;
    return membershipIn(old, playerId) === 'owner' || sameValue([...old.memberIds], [playerId]);
  }
  if (!next) return false;
  if (!before) return isNewGroup(request, next);
  if (!old) return false;
  const hasNewDetails = !changesOnly(request, ...idLists, 'settings', 'updatedAt');
  return (
    changesOnly(request, ...idLists, ...details, 'settings', 'updatedAt') &&
    (!hasNewDetails || (isGroupAdmin(old, playerId) && areDetailsSound(next, playerId))) &&
    (sameValue(before.updatedAt, after.updatedAt) || sameValue(after.updatedAt, now)) &&
    (isGroupMember(old, playerId) || changesOnly(request, ...idLists)) &&
    next.ownerIds.length > 0 &&
    // Reading leaves out repeated ids, but every member would have to load them.
    idLists.every(
      (list) => sameValue(before[list], after[list]) || sameValue(after[list], [...next[list]]),
    ) &&
    keepsOthersSettings(playerId, old, next) &&
    areStepsAllowed(request, old, next)
  );
}

/** `isStep` is true if the same write changes the membership of the document's player. */
type StepRule<Stored> = (request: WriteRequest<Stored>, group: Group | undefined, isStep: boolean) => boolean;

/** Rule for a player's document below a group, which must match the group's lists after the write. */
const inStep =
  <Stored>(rule: StepRule<Stored>): CollectionRules['write'] =>
  (request) => {
    const path = documentPath('groups', request.path[1]!);
    const [old, group] = [groupIn(request.getBefore(path)), groupIn(request.getAfter(path))];
    const membershipOf = (at: Group | undefined) => (at ? membershipIn(at, request.id) : 'outsider');
    return readable(() => rule(request, group, membershipOf(old) !== membershipOf(group))) === true;
  };

export const mayWriteMember = inStep<StoredOf<'groups/members'>>((request, group, isStep) => {
  const { id, before, after, getBefore, path, playerId } = request;
  const role = group && membershipIn(group, id);
  if (!after) return !group || !isGroupMember(group, id);
  const member = groupMemberShape.read(after);
  if (!group || member.playerId !== id || member.role !== role) return false;
  // Only players themselves may update when they were last here.
  const isHere = id === playerId && sameValue(after.lastSeen, request.now);
  // These times must be the current time, since they decide who inherits the group.
  const isNow = (field: 'joinedAt' | 'roleChangedAt') => sameValue(after[field], request.now);
  const isSameRole = sameValue(before?.roleChangedAt ?? null, after.roleChangedAt ?? null);
  if (!isSameRole && !isNow('roleChangedAt')) return false;
  const roleFields = isStep ? (['role', 'roleChangedAt'] as const) : [];
  if (before) return changesOnly(request, ...roleFields, ...(isHere ? (['lastSeen'] as const) : []));
  const wasMember = groupIn(getBefore(documentPath('groups', path[1]!)))?.memberIds.includes(id) ?? false;
  const counters = [member.lifeTimePoints, member.contributionStreak, member.drawingCount, member.guessCount];
  return id === playerId && !wasMember && isNow('joinedAt') && counters.every((count) => count === 0);
});

export const mayWriteInvite = inStep(({ id, playerId, after }, group, isStep) => {
  const isInvited = group !== undefined && membershipIn(group, id) === 'invited';
  if (!after) return !isInvited;
  if (!isStep) return false;
  const invite = groupInviteShape.read(after);
  return isInvited && invite.playerId === id && invite.invitedBy === playerId && invite.role === 'member';
});

export const mayWriteBlockEntry = inStep(({ id, playerId, after }, group, isStep) => {
  const membership = group && membershipIn(group, id);
  if (!after) return membership !== 'removed';
  // Without a new membership the entry can't be changed. Otherwise a removed player could turn it into a declined
  // invitation and join again.
  if (!isStep) return false;
  const { type, ...entry } = groupBlockEntryShape.read(after);
  if (entry.playerId !== id) return false;
  if (id === playerId) return type === (membership === 'removed' ? 'rejected' : 'left');
  return membership === 'removed' && type === 'kicked' && entry.blockedBy === playerId;
});
