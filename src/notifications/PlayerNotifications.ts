import type { Messages } from '../backend/Backend';
import { serviceKey } from '../registry/Registry';
import { Disposer } from '../state/Disposer';
import { tryUntilDone } from '../state/tryUntilDone';
import { whenStill } from '../state/waits';

/** Milliseconds, so that the first screens are loaded first. */
const delay = 5000;
const load = () => import('./startNotifications');

/** Starts a player's notifications a while after the sign-in, and ends them at the sign-out. */
export class PlayerNotifications {
  private readonly resources = new Disposer();
  private hasStarted = false;

  constructor(private readonly messages: Messages) {
    this.resources.after(delay, () => void this.start());
  }

  close(): void {
    this.resources.dispose();
    // The player has signed out at once, but may have got notifications since an earlier start of the game.
    if (!this.hasStarted) {
      load()
        .then(({ endNotifications }) => endNotifications(this.messages))
        .catch((error) => console.warn('The phone may still show notifications', error));
    }
  }

  private async start(): Promise<void> {
    await whenStill();
    const loaded = await tryUntilDone(load, () => !this.resources.disposed);
    if (!loaded || this.resources.disposed) return;
    this.hasStarted = true;
    this.resources.add(loaded.startNotifications());
  }
}
export const PlayerNotificationsKey = serviceKey<PlayerNotifications>('PlayerNotifications');
