import type { GroupRole } from '../../records/enumerations';
import type { Group } from '../../records/groups/Group';
import type { GroupBlockEntry, GroupInvite, GroupMember } from '../../records/groups/GroupMember';
import { foundingLevel, isGroupFull, joiningLevel, publicFoundingLevel } from './groupLimits';

/**
 * Who may change which memberships in a group. Used by screens before they offer something, by transactions before
 * they write, and by the backend's access rules.
 */

/** What a player is to a group: always exactly one of these. */
export type Membership = 'owner' | 'moderator' | 'member' | 'invited' | 'removed' | 'outsider';

type IdList = 'memberIds' | 'ownerIds' | 'moderatorIds' | 'invitedIds' | 'bannedIds';
export type IdLists = Pick<Group, IdList>;
export const idLists: readonly IdList[] = [
  'memberIds',
  'ownerIds',
  'moderatorIds',
  'invitedIds',
  'bannedIds',
];

export const idListsOf = ({
  memberIds,
  ownerIds,
  moderatorIds,
  invitedIds,
  bannedIds,
}: IdLists): IdLists => ({
  memberIds,
  ownerIds,
  moderatorIds,
  invitedIds,
  bannedIds,
});

/** The lists that contain a player with this membership. The first one identifies the membership. */
const listsOf: Readonly<Record<Membership, readonly IdList[]>> = {
  owner: ['ownerIds', 'memberIds'],
  moderator: ['moderatorIds', 'memberIds'],
  member: ['memberIds'],
  invited: ['invitedIds'],
  removed: ['bannedIds'],
  outsider: [],
};
const named = (Object.keys(listsOf) as Membership[]).filter((membership) => listsOf[membership].length > 0);

export const membershipIn = (group: IdLists, playerId: string): Membership =>
  named.find((membership) => group[listsOf[membership][0]!].includes(playerId)) ?? 'outsider';

/** Returns the memberships of all players in the group's lists. */
export function membershipsIn(group: IdLists): MembershipChanges {
  const standings = new Map<string, Membership>();
  for (const membership of named) {
    for (const id of group[listsOf[membership][0]!]) if (!standings.has(id)) standings.set(id, membership);
  }
  return standings;
}

/** New memberships by player id. */
export type MembershipChanges = ReadonlyMap<string, Membership>;

/** Returns the group with these memberships changed. */
export function withMemberships<Of extends IdLists>(group: Of, changes: MembershipChanges): Of {
  const changed = idLists.map((list) => {
    const ids = new Set([...group[list], ...changes.keys()]);
    const belongs = (id: string) => {
      const membership = changes.get(id);
      return membership ? listsOf[membership].includes(list) : true;
    };
    return [list, [...ids].filter(belongs)] as const;
  });
  return { ...group, ...Object.fromEntries(changed) };
}

type Steps = Readonly<Partial<Record<Membership, readonly Membership[]>>>;

/** How players may change other players' memberships: own membership → current one → allowed new ones. */
const powers: Readonly<Record<Membership, Steps>> = {
  owner: {
    moderator: ['member', 'owner', 'removed'],
    member: ['moderator', 'owner', 'removed'],
    invited: ['outsider'],
    removed: ['invited'],
    outsider: ['invited'],
  },
  moderator: { member: ['removed'], invited: ['outsider'], removed: ['invited'], outsider: ['invited'] },
  member: { invited: ['outsider'], outsider: ['invited'] },
  invited: {},
  removed: {},
  outsider: {},
};

/** How players may change their own membership. */
const ownSteps: Steps = {
  owner: ['member', 'outsider'],
  moderator: ['outsider'],
  member: ['outsider'],
  // A player who declines becomes `removed`, but may still join through a link.
  invited: ['member', 'moderator', 'owner', 'removed', 'outsider'],
  removed: ['member'],
  outsider: ['member'],
};

/**
 * Returns true if a player may change another player's membership, or their own, to `to`. `invite` is the other
 * player's invitation, if there is one.
 */
export function mayChangeMembership(
  group: IdLists,
  playerId: string,
  otherId: string,
  to: Membership,
  invite?: Pick<GroupInvite, 'invitedBy' | 'role'>,
): boolean {
  const from = membershipIn(group, otherId);
  if (playerId === otherId) {
    const needsRole = from === 'invited' && (to === 'moderator' || to === 'owner');
    return (ownSteps[from]?.includes(to) ?? false) && (!needsRole || invite?.role === to);
  }
  const membership = membershipIn(group, playerId);
  if (!powers[membership][from]?.includes(to)) return false;
  // Ordinary members may only withdraw their own invitations.
  return membership !== 'member' || from !== 'invited' || invite?.invitedBy === playerId;
}

export const isGroupMember = (group: IdLists, playerId: string): boolean =>
  group.memberIds.includes(playerId);

/** True for owners and moderators. */
export const isGroupAdmin = (group: IdLists, playerId: string): boolean =>
  ['owner', 'moderator'].includes(membershipIn(group, playerId));

/** `own`: the player has left or deleted the group, on this phone or another one. */
export type MembershipEnd = 'removed' | 'deleted' | 'own';

/**
 * Returns how a membership has ended; undefined while it lasts. `before` is the group when the player last saw it.
 * For guests, only a deletion counts. A group that had no members before was deleted already, and only its rewards
 * are left.
 */
export function membershipEnd(
  before: IdLists,
  now: IdLists | undefined,
  playerId: string,
): MembershipEnd | undefined {
  if (!now && before.memberIds.length === 0) return undefined;
  if (!now) return before.ownerIds.includes(playerId) ? 'own' : 'deleted';
  if (!isGroupMember(before, playerId) || isGroupMember(now, playerId)) return undefined;
  return membershipIn(now, playerId) === 'removed' ? 'removed' : 'own';
}

/** Returns "unknown" for players who aren't members. */
export function roleIn(group: IdLists, playerId: string): GroupRole {
  const membership = membershipIn(group, playerId);
  return membership === 'owner' || membership === 'moderator' || membership === 'member'
    ? membership
    : 'unknown';
}

export type JoinRefusal = 'gone' | 'kicked' | 'locked' | 'level' | 'full' | 'limit';

export interface Joiner {
  readonly playerId: string;
  readonly level: number;
  readonly isBelowLimit: boolean;
  readonly blockEntry: Pick<GroupBlockEntry, 'type'> | undefined;
}

/** Returns why the player can't join; undefined if they can. */
export function joinRefusal(group: Group | undefined, joiner: Joiner): JoinRefusal | undefined {
  const { playerId, level, isBelowLimit, blockEntry } = joiner;
  if (!group) return 'gone';
  if (isKicked(group, playerId, blockEntry)) return 'kicked';
  if (level < joiningLevel) return 'locked';
  if (level < group.minLevelToJoin) return 'level';
  if (isGroupFull(group)) return 'full';
  return isBelowLimit ? undefined : 'limit';
}

/** Players who left or declined may join again; removed ones need a new invitation. */
const isKicked = (group: IdLists, playerId: string, entry: Joiner['blockEntry']): boolean =>
  membershipIn(group, playerId) === 'removed' && (entry?.type === 'kicked' || entry?.type === 'banned');

export const mayFound = (type: Group['type'], level: number): boolean =>
  type !== 'unknown' && level >= (type === 'public' ? publicFoundingLevel : foundingLevel);

/**
 * Returns the new owner when the only owner leaves: the longest-serving moderator, or else the member who joined
 * first. Undefined if no one is left.
 */
export function successorIn(
  group: IdLists,
  leaverId: string,
  members: readonly GroupMember[],
): string | undefined {
  const others = group.memberIds.filter((id) => id !== leaverId);
  const moderators = others.filter((id) => membershipIn(group, id) === 'moderator');
  const since = (id: string): number => {
    const member = members.find(({ playerId }) => playerId === id);
    // `roleChangedAt` is missing for a player who joined as a moderator.
    const changedAt = moderators.length > 0 ? member?.roleChangedAt : undefined;
    return (changedAt ?? member?.joinedAt)?.toMillis() ?? Number.MAX_SAFE_INTEGER;
  };
  const candidates = moderators.length > 0 ? moderators : others;
  return candidates.toSorted((one, other) => since(one) - since(other))[0];
}
