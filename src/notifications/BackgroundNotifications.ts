import type { PushMessage } from '../backend/Backend';
import { showNotification } from '../device/localNotifications';
import { Backend } from '../registry/contracts/Backend';
import { service } from '../registry/services';
import { Disposer } from '../state/Disposer';

/** First id of these notifications. Must not collide with the ids of reminders. */
const firstId = 100;

/**
 * Shows news as notifications of the phone while the game runs in the background. In the foreground the game shows
 * them itself.
 */
export class BackgroundNotifications {
  private readonly resources = new Disposer();
  private count = 0;

  constructor() {
    this.resources.add(service(Backend).messages.received.subscribe((message) => void this.tell(message)));
  }

  close(): void {
    this.resources.dispose();
  }

  private async tell({ title, body }: PushMessage): Promise<void> {
    if (!document.hidden || !title || !body) return;
    if ((await service(Backend).messages.permission()) !== 'granted') return;
    await showNotification({ id: firstId + this.count++, title, body }).catch((error) =>
      console.warn('A notice cannot be shown', error),
    );
  }
}
