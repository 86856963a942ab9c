import { serviceKey } from '../Registry';

/** What the groups offer to those who follow an invitation link. */
export interface GroupLinks {
  /** Whether the group exists and the player may see it. */
  canOpen(groupId: string): Promise<boolean>;
  openFromLink(groupId: string): Promise<void>;
}
export const GroupLinks = serviceKey<GroupLinks>('GroupLinks');
