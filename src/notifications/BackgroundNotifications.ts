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
  /** Games and groups with a notification. The next one replaces it, as every turn causes two. */
  private readonly shown: string[] = [];

  constructor() {
    this.resources.add(service(Backend).messages.received.subscribe((message) => void this.tell(message)));
  }

  close(): void {
    this.resources.dispose();
  }

  private async tell({ title, body, data }: PushMessage): Promise<void> {
    if (!document.hidden || !title || !body) return;
    if ((await service(Backend).messages.permission()) !== 'granted') return;
    const tag = data.gameId ?? data.groupId ?? body;
    if (!this.shown.includes(tag)) this.shown.push(tag);
    await showNotification({ id: firstId + this.shown.indexOf(tag), title, body }, tag).catch((error) =>
      console.warn('A notice cannot be shown', error),
    );
  }
}
