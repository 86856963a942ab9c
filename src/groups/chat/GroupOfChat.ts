import { createContext, useContext } from 'react';
import type { Group } from '../../records/groups/Group';

/** The group that the chat belongs to, as it stands now. */
export const GroupOfChat = createContext<Group | undefined>(undefined);

export function useGroupOfChat(): Group {
  const group = useContext(GroupOfChat);
  if (!group) throw new Error('There is no group around this view');
  return group;
}
