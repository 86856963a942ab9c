import { Timestamp } from '../../backend/Timestamp';
import { isGroupAdmin, membershipIn } from '../../data/groups/membershipRules';
import type { Group } from '../../records/groups/Group';
import type { GroupMember } from '../../records/groups/GroupMember';
import { day } from '../../state/durations';

const recently = 5 * day;

/**
 * Returns the player first, then owners, moderators, members and, for admins, invited players. Members who played
 * recently come first, sorted by their streak.
 */
export function orderMembersForDisplay(
  group: Group,
  members: readonly GroupMember[],
  playerId: string,
  now = Timestamp.now(),
): readonly string[] {
  const invitedIds = isGroupAdmin(group, playerId) ? group.invitedIds : [];
  const ids = [...new Set([...group.memberIds, ...invitedIds])];
  const rankOf = (id: string) =>
    id === playerId ? -1 : ['owner', 'moderator', 'member', 'invited'].indexOf(membershipIn(group, id));
  const place = new Map(
    ids.map((id) => {
      const member = members.find((candidate) => candidate.playerId === id);
      const lastSeen = member?.lastSeen?.toMillis() ?? 0;
      const isRecent = now.toMillis() - lastSeen < recently;
      const streak = member?.contributionStreak ?? 0;
      const isPlain = membershipIn(group, id) === 'member';
      const activity = isPlain ? [lastSeen ? 0 : 1, isRecent ? 0 : 1, -streak, isRecent ? 0 : -lastSeen] : [];
      return [id, [rankOf(id), ...activity]];
    }),
  );
  return ids.sort((one, other) => compare(place.get(one)!, place.get(other)!));
}

function compare(one: readonly number[], other: readonly number[]): number {
  for (const [at, number] of one.entries()) {
    const difference = number - (other[at] ?? 0);
    if (difference !== 0) return difference;
  }
  return 0;
}
