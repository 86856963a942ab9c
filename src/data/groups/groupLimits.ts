import type { GroupType } from '../../records/enumerations';
import type { Group } from '../../records/groups/Group';

/** Levels from which players may join groups, create private ones, and create public ones. */
export const joiningLevel = 2;
export const foundingLevel = 3;
export const publicFoundingLevel = 18;

export const groupNameLengths = { min: 3, max: 28 } as const;
export const maxDescriptionLength = 80;
export const highestMinLevel = 100;

const freePrivateGroups = 2;
const maxPrivateGroups = 10;

/** Maximum number of public groups, by the player's level. */
const publicGroupRows = [
  { levelBound: 17, maxPublicGroups: 5 },
  { levelBound: Number.POSITIVE_INFINITY, maxPublicGroups: 8 },
] as const;

const maxPublicGroupsForLevel = (level: number): number =>
  publicGroupRows.find(({ levelBound }) => level <= levelBound)!.maxPublicGroups;

/** Returns how many groups of this type a player may be in. */
export function maxGroups(type: GroupType, level: number): number {
  if (type === 'unknown') return 0;
  return type === 'private' ? maxPrivateGroups : maxPublicGroupsForLevel(level);
}

export function isBelowGroupLimit(type: GroupType, level: number, own: readonly Group[]): boolean {
  return own.filter((group) => group.type === type).length < maxGroups(type, level);
}

/** Returns the price in coins. The first private groups are free. */
export function groupCreationPrice(type: GroupType, privateGroupsCreated: number): number {
  if (type !== 'private') return 250;
  return privateGroupsCreated < freePrivateGroups ? 0 : 100;
}

const groupCapacity = (type: GroupType): number => (type === 'private' ? 25 : 50);

export const isGroupFull = ({ type, memberIds }: Pick<Group, 'type' | 'memberIds'>): boolean =>
  memberIds.length >= groupCapacity(type);
