import type { PushMessage } from '../backend/Backend';
import { showNotification } from '../device/localNotifications';
import { Backend } from '../registry/contracts/Backend';
import { service } from '../registry/services';
import { Disposer } from '../state/Disposer';
import { numberOf } from '../ui/playerColor';

/**
 * Shows news as notifications of the phone while the game runs in the background. In the foreground the game shows
 * them itself.
 */
export class BackgroundNotifications {
  private readonly resources = new Disposer();

  constructor() {
    this.resources.add(service(Backend).messages.received.subscribe((message) => void this.tell(message)));
  }

  close(): void {
    this.resources.dispose();
  }

  private async tell({ title, body, data }: PushMessage): Promise<void> {
    if (!document.hidden || !title || !body) return;
    if ((await service(Backend).messages.permission()) !== 'granted') return;
    // Replaces the last one about the same game, as every turn causes two. Halved, since Android takes no larger ids.
    const tag = data.gameId ?? data.groupId ?? body;
    await showNotification({ id: numberOf(tag) >>> 1, title, body }, tag).catch((error) =>
      console.warn('A notice cannot be shown', error),
    );
  }
}
