import { serviceKey } from '../registry/Registry';
import { Disposer } from '../state/Disposer';
import { whenStill } from '../state/waits';

/** Milliseconds, so that the first screens are loaded first. */
const delay = 5000;

/** Starts a player's notifications a while after the sign-in, and ends them at the sign-out. */
export class PlayerNotifications {
  private readonly resources = new Disposer();

  constructor() {
    this.resources.after(delay, () => void this.start());
  }

  close(): void {
    this.resources.dispose();
  }

  private async start(): Promise<void> {
    try {
      await whenStill();
      const { startNotifications } = await import('./startNotifications');
      if (!this.resources.disposed) this.resources.add(startNotifications());
    } catch (error) {
      console.warn('Notifications could not be started', error);
    }
  }
}
export const PlayerNotificationsKey = serviceKey<PlayerNotifications>('PlayerNotifications');
