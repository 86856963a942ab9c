import type { FirebaseApp } from 'firebase/app';
import { deleteToken, getMessaging, getToken, isSupported } from 'firebase/messaging';
import { Subject } from 'rxjs';
import type { Messages, PermissionStatus, PushMessage, SystemNotifications } from '../Backend';
import { keptMessages, openedMessage, readMessage } from '../pushMessage';
import { startMessageWorker } from '../startMessageWorker';
import { withTranslatedErrors } from './hostedError';

/** Push messages in browsers. `messageWorker` receives them, even while the game is closed. */
export class HostedMessages implements Messages {
  readonly received = new Subject<PushMessage>();

  constructor(
    private readonly app: FirebaseApp,
    private readonly key: string,
    private readonly notices?: SystemNotifications,
  ) {
    globalThis.navigator?.serviceWorker?.addEventListener('message', ({ data }) =>
      this.received.next(readMessage(data)),
    );
  }

  /** Returns undefined without the player's permission. Doesn't ask for it. */
  async token(): Promise<string | undefined> {
    if (!this.key || (await this.permission()) !== 'granted' || !(await isSupported())) return undefined;
    const serviceWorkerRegistration = await startMessageWorker();
    return withTranslatedErrors(
      getToken(getMessaging(this.app), { vapidKey: this.key, serviceWorkerRegistration }),
    );
  }

  async deleteToken(): Promise<void> {
    // The library can delete only a token that it has returned since the start.
    if (await this.token()) await deleteToken(getMessaging(this.app));
  }

  async permission(): Promise<PermissionStatus> {
    return this.notices?.permission() ?? 'unavailable';
  }

  async requestPermission(): Promise<PermissionStatus> {
    return this.notices?.requestPermission() ?? 'unavailable';
  }

  async initialMessage(): Promise<PushMessage | undefined> {
    if (!globalThis.caches) return undefined;
    const kept = await caches.open(keptMessages);
    const message = await kept.match(openedMessage);
    await kept.delete(openedMessage);
    return message && readMessage(await message.json());
  }
}
