import {
  type Database,
  type DatabaseReference,
  goOffline,
  goOnline,
  onDisconnect,
  onValue,
  ref,
  update,
} from 'firebase/database';
import { BehaviorSubject, distinctUntilChanged, type Observable } from 'rxjs';
import type { Release } from '../../state/Disposer';
import type { Presence } from '../Backend';
import type { StoredMap } from '../Documents';
import { learnClock, recallClock } from '../keptClock';
import { joined } from '../shared/documents';
import { connectionEntry, presenceIn } from '../shared/presenceNode';
import { randomId } from '../shared/protocol';
import type { KeyValueStorage } from '../storage';
import { withTranslatedErrors } from './hostedError';

export class HostedPresence implements Presence {
  private readonly line = new BehaviorSubject(false);
  private readonly entry = connectionEntry(randomId());
  readonly connected: Observable<boolean> = this.line.pipe(distinctUntilChanged());

  constructor(
    private readonly database: Database,
    storage: KeyValueStorage,
  ) {
    recallClock(storage);
    onValue(ref(database, '.info/serverTimeOffset'), (ahead) => {
      // The value is 0 until the difference has been measured.
      if (ahead.val()) learnClock(storage, Number(ahead.val()));
    });
    onValue(ref(database, '.info/connected'), (now) => this.line.next(now.val() === true));
  }

  async setNode(path: readonly string[], value: StoredMap): Promise<void> {
    const isHere = value.status === 'online';
    await withTranslatedErrors(update(this.at(path), { ...value, [this.entry]: isHere || null }));
  }

  async onDisconnectUpdate(path: readonly string[], value: StoredMap): Promise<void> {
    await withTranslatedErrors(onDisconnect(this.at(path)).update({ ...value, [this.entry]: null }));
  }

  watchNode(path: readonly string[], onNode: (value: StoredMap | undefined) => void): Release {
    return onValue(
      this.at(path),
      (now) => onNode(presenceIn(now.val())),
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
