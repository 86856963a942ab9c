import { FirebaseMessaging, type Notification } from '@capacitor-firebase/messaging';
import { Subject } from 'rxjs';
import type { Messages, PermissionStatus, PushMessage, SystemNotifications } from '../../Backend';
import { readMessage } from '../../pushMessage';

/** Milliseconds to wait for the message whose notification has opened the game. */
const openingMessageTimeout = 500;

const messageIn = (notification: Notification) => readMessage({ notification, data: notification.data });

/** Push messages of the phone's own service. The phone shows them itself while the game isn't visible. */
export class ShellMessages implements Messages {
  readonly received = new Subject<PushMessage>();
  private opened: Promise<PushMessage | undefined>;

  constructor(private readonly notices?: SystemNotifications) {
    void FirebaseMessaging.addListener('notificationReceived', ({ notification }) =>
      this.received.next(messageIn(notification)),
    );
    this.opened = new Promise((resolve) => {
      void FirebaseMessaging.addListener('notificationActionPerformed', ({ notification }) =>
        resolve(messageIn(notification)),
      );
      setTimeout(() => resolve(undefined), openingMessageTimeout);
    });
  }

  /** Returns undefined without the player's permission. Doesn't ask for it. */
  async token(): Promise<string | undefined> {
    if ((await this.permission()) !== 'granted') return undefined;
    return (await FirebaseMessaging.getToken()).token;
  }

  async deleteToken(): Promise<void> {
    if (await this.token()) await FirebaseMessaging.deleteToken();
  }

  async permission(): Promise<PermissionStatus> {
    return this.notices?.permission() ?? 'unavailable';
  }

  async requestPermission(): Promise<PermissionStatus> {
    return this.notices?.requestPermission() ?? 'unavailable';
  }

  async initialMessage(): Promise<PushMessage | undefined> {
    const { opened } = this;
    this.opened = Promise.resolve(undefined);
    return opened;
  }
}
