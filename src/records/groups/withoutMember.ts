import type { StoredMap, StoredValue } from '../../backend/Documents';

const idsIn = (value: StoredValue | undefined): StoredValue[] => (Array.isArray(value) ? value : []);

/** Removes a deleted player from a stored group. Returns undefined if no members are left. */
export function withoutMember(group: StoredMap, playerId: string): StoredMap | undefined {
  const left = (field: string) => idsIn(group[field]).filter((id) => id !== playerId);
  const [memberIds, moderatorIds, owners] = [left('memberIds'), left('moderatorIds'), left('ownerIds')];
  const successor = moderatorIds[0] ?? memberIds[0];
  if (successor === undefined) return undefined;
  const ownerIds = owners.length > 0 ? owners : [successor];
  return {
    ...group,
    memberIds,
    moderatorIds: moderatorIds.filter((id) => !ownerIds.includes(id)),
    ownerIds,
  };
}
