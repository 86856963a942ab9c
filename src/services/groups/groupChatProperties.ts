import type { Group } from '../../records/groups/Group';

/** Properties of a group's chat for analytics. */
export const groupChatProperties = ({ id, currentStreak, maxStreak }: Group) => ({
  group_id: id,
  game_type: 'group',
  streak: currentStreak,
  max_streak: maxStreak,
});
