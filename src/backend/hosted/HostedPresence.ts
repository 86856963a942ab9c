import {
  type Database,
  type DatabaseReference,
  goOffline,
  goOnline,
  onDisconnect,
  onValue,
  ref,
  set,
} from 'firebase/database';
import { BehaviorSubject, distinctUntilChanged, type Observable } from 'rxjs';
import type { Release } from '../../state/Disposer';
import type { Presence } from '../Backend';
import type { StoredMap } from '../Documents';
import { joined } from '../shared/documents';
import { isStoredMap } from '../shared/values';
import { answered } from './hostedError';

export class HostedPresence implements Presence {
  private readonly line = new BehaviorSubject(false);
  readonly connected: Observable<boolean> = this.line.pipe(distinctUntilChanged());

  constructor(private readonly database: Database) {
    onValue(ref(database, '.info/connected'), (now) => this.line.next(now.val() === true));
  }

  async setNode(path: readonly string[], value: StoredMap): Promise<void> {
    await answered(set(this.at(path), value));
  }

  async onDisconnectUpdate(path: readonly string[], value: StoredMap): Promise<void> {
    await answered(onDisconnect(this.at(path)).update(value));
  }

  async cancelOnDisconnect(path: readonly string[]): Promise<void> {
    await answered(onDisconnect(this.at(path)).cancel());
  }

  watchNode(path: readonly string[], onNode: (value: StoredMap | undefined) => void): Release {
    return onValue(
      this.at(path),
      (now) => {
        const value: unknown = now.val();
        onNode(isStoredMap(value) ? value : undefined);
      },
      (error) => console.error(`The node ${joined(path)} may not be read`, error),
    );
  }

  goOffline(): void {
    goOffline(this.database);
  }

  goOnline(): void {
    goOnline(this.database);
  }

  private at(path: readonly string[]): DatabaseReference {
    return ref(this.database, joined(path));
  }
}
