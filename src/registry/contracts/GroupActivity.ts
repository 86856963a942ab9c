import type { Release } from '../../state/Disposer';
import { serviceKey } from '../Registry';

/**
 * Announces news of the player's groups as they come. Lost streaks and won points wait in the inbox until the
 * group's home shows them; rewards wait for whoever collects them.
 */
export interface GroupActivity {
  /** The home of the group is open and tells its news itself. */
  openHome(groupId: string): Release;
  /** The group's quest is looked at, where its reward is collected. */
  openQuest(groupId: string): Release;
  /** The player guesses on this canvas; the page itself tells how that ends. */
  playOn(groupId: string, slotId: string): Release;
  /** The player is at the group's home, or on a page above it. */
  isOpen(groupId: string): boolean;
}
export const GroupActivity = serviceKey<GroupActivity>('GroupActivity');
