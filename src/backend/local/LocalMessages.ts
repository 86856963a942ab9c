import { Subject } from 'rxjs';
import type { Messages, PermissionStatus, PushMessage, SystemNotifications } from '../Backend';
import { randomId } from '../shared/protocol';
import { type KeyValueStorage, saveItem } from '../storage';

const tokenKey = 'backend.messageToken';
const permissionKey = 'backend.messagePermission';

/** Replaces a push service: messages arrive over the connection while the game is running. */
export class LocalMessages implements Messages {
  readonly received = new Subject<PushMessage>();

  constructor(
    private readonly storage: KeyValueStorage,
    private readonly notices?: SystemNotifications,
  ) {}

  async token(): Promise<string | undefined> {
    const token = this.storage.getItem(tokenKey) ?? randomId(40);
    saveItem(this.storage, tokenKey, token);
    return token;
  }

  async deleteToken(): Promise<void> {
    this.storage.removeItem(tokenKey);
  }

  async permission(): Promise<PermissionStatus> {
    if (this.notices) return this.notices.permission();
    return this.storage.getItem(permissionKey) === 'granted' ? 'granted' : 'undetermined';
  }

  async requestPermission(): Promise<PermissionStatus> {
    if (this.notices) return this.notices.requestPermission();
    saveItem(this.storage, permissionKey, 'granted');
    return 'granted';
  }

  async initialMessage(): Promise<PushMessage | undefined> {
    return undefined;
  }

  take(message: PushMessage): void {
    this.received.next(message);
  }
}
