import { serviceKey } from '../Registry';

/** Opens groups from invitation links. */
export interface GroupLinks {
  /** Returns whether the group exists and the player may see it. */
  canOpen(groupId: string): Promise<boolean>;
  openFromLink(groupId: string): Promise<void>;
}
export const GroupLinks = serviceKey<GroupLinks>('GroupLinks');
