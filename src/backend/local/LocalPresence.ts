import { BehaviorSubject, combineLatest, distinctUntilChanged, map, type Observable } from 'rxjs';
import type { Release } from '../../state/Disposer';
import type { Presence } from '../Backend';
import type { ServerConnection } from '../connection/ServerConnection';
import type { StoredMap } from '../Documents';

type Watcher = (value: StoredMap | undefined) => void;

export class LocalPresence implements Presence {
  readonly connected: Observable<boolean>;
  private readonly online = new BehaviorSubject(true);
  private readonly watchers = new Map<string, Set<Watcher>>();
  private readonly values = new Map<string, StoredMap | undefined>();

  constructor(private readonly connection: ServerConnection) {
    this.connected = combineLatest([connection.connected, this.online]).pipe(
      map(([connected, online]) => connected && online),
      distinctUntilChanged(),
    );
  }

  async setNode(path: readonly string[], value: StoredMap): Promise<void> {
    await this.connection.request('setNode', { path, value });
  }

  async onDisconnectUpdate(path: readonly string[], value: StoredMap): Promise<void> {
    await this.connection.request('onDisconnect', { path, value });
  }

  watchNode(path: readonly string[], onValue: Watcher): Release {
    const key = path.join('/');
    const watchers = this.watchers.get(key) ?? new Set();
    this.watchers.set(key, watchers);
    const watcher: Watcher = (value) => onValue(value);
    watchers.add(watcher);
    if (watchers.size === 1) this.connection.tell('watchNode', { path });
    else if (this.values.has(key)) {
      queueMicrotask(() => watchers.has(watcher) && watcher(this.values.get(key)));
    }
    return () => {
      if (!watchers.delete(watcher) || watchers.size > 0) return;
      this.watchers.delete(key);
      this.values.delete(key);
      this.connection.tell('unwatchNode', { path });
    };
  }

  goOffline(): void {
    if (!this.online.value) return;
    this.connection.tell('goOffline');
    this.online.next(false);
  }

  goOnline(): void {
    if (this.online.value) return;
    this.reopen();
    this.online.next(true);
  }

  reopen(): void {
    for (const key of this.watchers.keys()) this.connection.tell('watchNode', { path: key.split('/') });
  }

  take({ path, value }: { path: string; value: StoredMap | null }): void {
    const watchers = this.watchers.get(path);
    if (!watchers) return;
    this.values.set(path, value ?? undefined);
    for (const watcher of [...watchers]) if (watchers.has(watcher)) watcher(value ?? undefined);
  }
}
