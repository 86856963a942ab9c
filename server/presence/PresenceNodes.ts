import type { Database } from 'better-sqlite3';
import { BackendError } from '../../src/backend/BackendError';
import type { StoredMap } from '../../src/backend/Documents';
import { fromText, isStoredMap, toText } from '../../src/backend/shared/values';
import { documentPath } from '../../src/records/documentPath';
import { presenceNow, presenceShape } from '../../src/records/UserPresenceData';
import { attempt } from '../attempt';
import type { Commits } from '../documents/Commits';
import { WatchMemory } from '../WatchMemory';

/** Most watches of one client. No screen shows more friends. */
const maxWatches = 1000;
/** Bytes of memory that a watch takes. */
const watchBytes = 1000;

/** The part of a connection that presence needs. */
export interface PresenceClient {
  readonly playerId: string;
  sendNode(path: string, value: StoredMap | null): void;
}

/** A connection that has registered a write for when it ends. */
interface Attendance {
  /** Written when the connection ends. */
  readonly farewell: StoredMap;
  /** True while the game is in the background on this phone. */
  readonly isAway: boolean;
}

/**
 * Small live nodes that tell who is online. The writes for ended connections are saved on disk, so that a server that
 * was stopped makes them when it starts again. Each `presence/<id>` node is copied to the document at the same path.
 */
export class PresenceNodes {
  private readonly watches = new Map<string, Set<PresenceClient>>();
  private readonly watched = new Map<PresenceClient, Set<string>>();
  /** Connections by node, since a player may be online on several phones. */
  private readonly attendances = new Map<string, Map<PresenceClient, Attendance>>();
  private readonly statements;

  constructor(
    database: Database,
    private readonly commits: Commits,
    private readonly clock: () => number,
    private readonly memory = new WatchMemory(),
  ) {
    database.exec(`
      CREATE TABLE IF NOT EXISTS nodes (path TEXT PRIMARY KEY, value TEXT NOT NULL);
      CREATE TABLE IF NOT EXISTS farewells (path TEXT PRIMARY KEY, value TEXT NOT NULL);
    `);
    this.statements = {
      get: database.prepare<[string], { value: string }>('SELECT value FROM nodes WHERE path = ?'),
      put: database.prepare('INSERT OR REPLACE INTO nodes (path, value) VALUES (?, ?)'),
      drop: database.prepare('DELETE FROM nodes WHERE path = ?'),
      keepFarewell: database.prepare('INSERT OR REPLACE INTO farewells (path, value) VALUES (?, ?)'),
      dropFarewell: database.prepare('DELETE FROM farewells WHERE path = ?'),
      farewells: database.prepare<[], { path: string; value: string }>('SELECT * FROM farewells'),
    };
    for (const left of this.statements.farewells.all()) {
      // An unreadable one is deleted.
      attempt(`The last write of a connection to ${left.path}`, () => {
        this.statements.dropFarewell.run(left.path);
        this.change(left.path, fromText(left.value) as StoredMap);
      });
    }
  }

  /** Writes the player's node. A player who leaves the game on one phone stays online while another one is in use. */
  set(client: PresenceClient, path: readonly string[], value: StoredMap): void {
    const key = ownPath(client, path);
    const isAway = value.status !== 'online';
    const attendance = this.attendances.get(key)?.get(client);
    if (attendance) this.attend(client, key, { ...attendance, isAway });
    if (!isAway || !this.isHere(key)) this.write(key, value);
  }

  onDisconnect(client: PresenceClient, path: readonly string[], value: StoredMap): void {
    const key = ownPath(client, path);
    this.attend(client, key, { farewell: value, isAway: false });
    this.statements.keepFarewell.run(key, toText(value));
  }

  watch(client: PresenceClient, path: readonly string[]): void {
    const key = path.join('/');
    const watched = this.watched.get(client) ?? new Set();
    if (watched.size >= maxWatches && !watched.has(key)) {
      throw new BackendError('resource-exhausted', 'Too many nodes at once');
    }
    if (!watched.has(key)) this.memory.add(client, watchBytes);
    this.watched.set(client, watched.add(key));
    this.watches.set(key, (this.watches.get(key) ?? new Set()).add(client));
    client.sendNode(key, this.get(key) ?? null);
  }

  unwatch(client: PresenceClient, path: readonly string[]): void {
    this.letGo(client, path.join('/'));
  }

  /**
   * Called when the client has disconnected or wants to appear so. A player with another connection stays online: a
   * phone that changes networks opens its new connection before the old one is known to be dead.
   */
  leave(client: PresenceClient): void {
    const path = nodeOf(client);
    const attendance = this.endAttendance(client, path);
    if (attendance && !this.isHere(path)) this.change(path, attendance.farewell);
    for (const key of this.watched.get(client) ?? []) this.letGo(client, key);
    this.watched.delete(client);
  }

  forget(playerId: string): void {
    this.statements.drop.run(`presence/${playerId}`);
  }

  private letGo(client: PresenceClient, key: string): void {
    if (this.watched.get(client)?.delete(key)) this.memory.add(client, -watchBytes);
    const watching = this.watches.get(key);
    watching?.delete(client);
    if (watching?.size === 0) this.watches.delete(key);
  }

  private attend(client: PresenceClient, path: string, attendance: Attendance): void {
    this.attendances.set(path, (this.attendances.get(path) ?? new Map()).set(client, attendance));
  }

  private endAttendance(client: PresenceClient, path: string): Attendance | undefined {
    const attending = this.attendances.get(path);
    const attendance = attending?.get(client);
    attending?.delete(client);
    if (attending?.size === 0) {
      this.attendances.delete(path);
      this.statements.dropFarewell.run(path);
    }
    return attendance;
  }

  /** True if the player is using the game on any connection. */
  private isHere(path: string): boolean {
    return [...(this.attendances.get(path)?.values() ?? [])].some(({ isAway }) => !isAway);
  }

  private change(path: string, value: StoredMap): void {
    this.write(path, { ...this.get(path), ...value });
  }

  private get(path: string): StoredMap | undefined {
    const row = this.statements.get.get(path);
    return row && (fromText(row.value) as StoredMap);
  }

  private write(path: string, value: StoredMap): void {
    const now = this.clock();
    const stored = Object.fromEntries(
      Object.entries(value).map(([key, part]) => [key, isServerTime(part) ? now : part]),
    );
    this.statements.put.run(path, toText(stored));
    this.mirror(path, stored);
    for (const client of this.watches.get(path) ?? []) client.sendNode(path, stored);
  }

  private mirror(path: string, value: StoredMap): void {
    const [root, playerId, ...rest] = path.split('/');
    if (root !== 'presence' || !playerId || rest.length > 0) return;
    const status = value.status === 'online' ? 'online' : 'offline';
    this.commits.run((commit) =>
      commit.set(documentPath('presence', playerId), presenceShape.write(presenceNow(status))),
    );
  }
}

const isServerTime = (value: unknown) => isStoredMap(value) && value['.sv'] === 'timestamp';

const nodeOf = ({ playerId }: PresenceClient) => `presence/${playerId}`;

/** Returns the node's path. Throws if it isn't the player's own. */
function ownPath(client: PresenceClient, path: readonly string[]): string {
  const key = path.join('/');
  if (path.length !== 2 || !client.playerId || key !== nodeOf(client)) {
    throw new BackendError('permission-denied', `Not allowed to write ${key}`);
  }
  return key;
}
