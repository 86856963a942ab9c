import type { Release } from '../../state/Disposer';
import { serviceKey } from '../Registry';

/**
 * Announces news of the player's groups. Lost streaks and won points stay in the inbox until the group's home shows
 * them; rewards stay there until they are collected.
 */
export interface GroupActivity {
  /** Called when the group's home opens, which shows its news itself. Returns a function to call when it closes. */
  openHome(groupId: string): Release;
  /**
   * Called when the group's quest opens, where its reward is collected. Returns a function to call when it closes.
   */
  openQuest(groupId: string): Release;
  /**
   * Called while the player draws or guesses in the group. `guessedSlotId` is the canvas whose result the page shows
   * itself. Returns a function to call afterwards.
   */
  playIn(groupId: string, guessedSlotId?: string): Release;
  /** True while the player is at the group's home or on a page above it. */
  isOpen(groupId: string): boolean;
}
export const GroupActivity = serviceKey<GroupActivity>('GroupActivity');
