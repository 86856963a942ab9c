import type { Group } from '../../records/groups/Group';

/** What analytics say of a group's chat. */
export const groupChatProperties = ({ id, currentStreak, maxStreak }: Group) => ({
  group_id: id,
  game_type: 'group',
  streak: currentStreak,
  max_streak: maxStreak,
});
