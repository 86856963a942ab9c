import type { Group } from '../../records/groups/Group';

/** What analytics say of a game that a group plays. */
export const groupProperties = ({ id, currentStreak, maxStreak }: Group) => ({
  group_id: id,
  game_type: 'group',
  streak: currentStreak,
  max_streak: maxStreak,
});
