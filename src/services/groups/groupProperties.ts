import type { Group } from '../../records/groups/Group';

/** Returns the properties of a group for analytics events. */
export const groupProperties = ({ id, currentStreak, maxStreak }: Group) => ({
  group_id: id,
  game_type: 'group',
  streak: currentStreak,
  max_streak: maxStreak,
});
