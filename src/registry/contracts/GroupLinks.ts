import { serviceKey } from '../Registry';

/** Opens groups that may not be loaded yet, such as those of invitation links. */
export interface GroupLinks {
  /** Returns whether the group exists and the player may see it. True if a bad connection doesn't tell. */
  canOpen(groupId: string): Promise<boolean>;
  /** Does nothing if another page has opened while the group was being loaded. */
  openFromLink(groupId: string): Promise<void>;
}
export const GroupLinks = serviceKey<GroupLinks>('GroupLinks');
