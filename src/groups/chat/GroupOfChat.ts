import { createContext, useContext } from 'react';
import type { Group } from '../../records/groups/Group';

/** The current state of the group that the chat belongs to. */
export const GroupOfChat = createContext<Group | undefined>(undefined);

export function useGroupOfChat(): Group {
  const group = useContext(GroupOfChat);
  if (!group) throw new Error('There is no group around this view');
  return group;
}
