import { BackendError } from '../../src/backend/BackendError';
import type { DocumentPath, Query, StoredMap } from '../../src/backend/Documents';
import type { Changes, ErrorText, MembershipChange } from '../../src/backend/shared/protocol';
import { matches } from '../../src/backend/shared/queries';
import { toText } from '../../src/backend/shared/values';
import { errorText } from '../errorText';
import { WatchMemory } from '../WatchMemory';
import type { AccessRules } from './AccessRules';
import type { Change } from './Commits';
import type { StoredDocument } from './DocumentSource';
import type { DocumentStore } from './DocumentStore';
import { LimitedResult } from './LimitedResult';

/**
 * Most watches of one client. A very active player has about two hundred, but scrolling quickly through three hundred
 * games opens two thousand for a moment.
 */
const maxWatches = 3000;
/** Most characters in all queries of one client together. */
const maxWatchLength = 1024 * 1024;
/** Characters that each document in a limited result counts as. */
const memberCost = 20;
/** Bytes of memory that a watch takes, one character of its query, and each document in its limited result. */
const [watchBytes, characterBytes, memberBytes] = [1000, 3, 400];
/**
 * Most queries kept in one place, since each change there is compared with all of them. The largest groups have some
 * hundred. A document may have any number of watchers, but only so many watches of one player.
 */
const maxInPlace = 2000;
const maxOfPlayer = 50;
/**
 * Most characters that a commit reads for limited results that have lost documents. All players wait meanwhile, so
 * watches that need more are ended, and their clients open them again.
 */
const maxRefill = 8 * 1024 * 1024;
/**
 * Most characters of changed documents that a commit sends to all watchers together, and as many again for those whom the
 * documents name, such as a group's members. It ends the watches of the others, in the same way.
 */
const maxTold = 32 * 1024 * 1024;

/** A client with watches. */
export interface Watcher {
  readonly playerId: string;
  send(changes: Changes): void;
}

interface DocumentWatch {
  readonly watcher: Watcher;
  readonly id: number;
  readonly path: DocumentPath;
}

interface QueryWatch {
  readonly watcher: Watcher;
  readonly id: number;
  readonly query: Query;
  /** Only set for queries with a limit, whose result depends on other documents. */
  readonly limited?: LimitedResult;
}

/** All watches of one client. */
interface Held {
  readonly releases: Map<number, () => void>;
  /** Characters of all its queries together. */
  length: number;
}

/** Collects the changes of one commit for one client. */
class Notice implements Changes {
  readonly documents: Array<readonly [string, number, StoredMap | null]> = [];
  readonly queries: Array<readonly [number, MembershipChange]> = [];
  readonly refused: Array<readonly [number, ErrorText]> = [];
  /** Private, so that it isn't sent. */
  readonly #told = new Set<string>();

  has(path: DocumentPath): boolean {
    return this.#told.has(path.join('/'));
  }

  tell(path: DocumentPath, version: number, data: StoredMap | undefined): void {
    const key = path.join('/');
    if (this.#told.has(key)) return;
    this.#told.add(key);
    this.documents.push([key, data ? version : 0, data ?? null]);
  }
}

/** What it takes to tell all watchers about one commit. A document may have thousands of them. */
class Effort {
  private readonly found = new Map<string, StoredDocument | undefined>();
  private readonly costs = new Map<
    Change,
    { readonly length: number; readonly names: ReadonlySet<unknown> }
  >();
  private readonly told = { named: 0, others: 0 };

  constructor(private readonly store: DocumentStore) {}

  /** Reads a document once, although the rights of all watchers may depend on it. */
  get(path: DocumentPath): StoredDocument | undefined {
    const key = path.join('/');
    if (!this.found.has(key)) this.found.set(key, this.store.get(path));
    return this.found.get(key);
  }

  add(change: Change, playerId: string): void {
    const { after } = change;
    const cost = this.costs.get(change) ?? { length: toText(after ?? null).length, names: namesIn(after) };
    this.costs.set(change, cost);
    const kind = cost.names.has(playerId) ? 'named' : 'others';
    this.told[kind] += cost.length;
    if (this.told[kind] > maxTold) throw new BackendError('resource-exhausted', 'Too many watch this');
  }
}

/** Tells clients about changes in the documents and queries that they watch. */
export class LiveQueries {
  private readonly documents = new Map<string, Set<DocumentWatch>>();
  private readonly queries = new Map<string, Set<QueryWatch>>();
  private readonly held = new Map<Watcher, Held>();
  /** For the present commit. */
  private effort: Effort;

  constructor(
    private readonly store: DocumentStore,
    private readonly rules: AccessRules,
    private readonly memory = new WatchMemory(),
  ) {
    this.effort = new Effort(store);
  }

  /** `known` is the version that the client has from before a reconnect. */
  watchDocument(watcher: Watcher, id: number, path: DocumentPath, known?: number): Changes {
    const length = path.join('/').length;
    this.makeRoom(watcher, id, length);
    const found = this.store.get(path);
    this.rules.checkRead(watcher.playerId, path, found?.data, this.store);
    this.keep(this.documents, path.join('/'), { watcher, id, path }, length);
    const notice = new Notice();
    if (known === undefined || known !== (found?.version ?? 0)) {
      notice.tell(path, found?.version ?? 0, found?.data);
    }
    return notice;
  }

  watchQuery(watcher: Watcher, id: number, query: Query, known: ReadonlyMap<string, number>): Changes {
    const { length } = toText(query);
    this.makeRoom(watcher, id, length);
    const found = this.rules.query(watcher.playerId, query, this.store);
    const limited = query.limit === undefined ? undefined : new LimitedResult(query, query.limit, found);
    // Counts the result's length, too, since each change in the collection has to be compared with all of it.
    const members = limited ? found.length : 0;
    this.makeRoom(watcher, id, length + members * memberCost);
    this.keep(this.queries, this.placeOf(query), { watcher, id, query, limited }, length, members);
    const notice = new Notice();
    for (const document of found) {
      if (known.get(document.id) !== document.version)
        notice.tell(document.path, document.version, document.data);
    }
    notice.queries.push([id, { all: found.map((document) => document.id) }]);
    return notice;
  }

  release(watcher: Watcher, id: number): void {
    this.held.get(watcher)?.releases.get(id)?.();
  }

  releaseAll(watcher: Watcher): void {
    for (const release of this.held.get(watcher)?.releases.values() ?? []) release();
    this.held.delete(watcher);
  }

  /**
   * Called after each commit. Sends all its changes to a client in one message, so that no screen shows a
   * half-updated state.
   */
  publish(changes: ReadonlyMap<string, Change>): void {
    this.effort = new Effort(this.store);
    const notices = new Map<Watcher, Notice>();
    const noticeFor = (watcher: Watcher) => {
      const notice = notices.get(watcher) ?? new Notice();
      notices.set(watcher, notice);
      return notice;
    };
    const limited = new Map<QueryWatch, Change[]>();
    for (const [key, change] of changes) {
      for (const watch of this.documents.get(key) ?? []) {
        this.guarded(watch, noticeFor, () => this.tell(noticeFor(watch.watcher), watch.watcher, change));
      }
      for (const watch of this.watchesFor(change)) {
        this.guarded(watch, noticeFor, () => {
          const { limited: result } = watch;
          const id = change.path.at(-1)!;
          const was = result ? result.has(id) : belongs(watch.query, change, change.before);
          const is = belongs(watch.query, change, change.after);
          if (!was && !is) return;
          if (!result) return this.tellMember(noticeFor(watch.watcher), watch, change, was, is);
          const itsChanges = limited.get(watch) ?? [];
          limited.set(watch, itsChanges);
          itsChanges.push(change);
          result.take(id, is ? change.after : undefined);
        });
      }
    }
    const end = this.store.worked + maxRefill;
    for (const [watch, itsChanges] of limited) {
      this.guarded(watch, noticeFor, () => {
        this.tellLimited(noticeFor(watch.watcher), watch, itsChanges, end - this.store.worked);
      });
    }
    for (const [watcher, notice] of notices) watcher.send(notice);
  }

  /** Does nothing if another watch of the same client has told it already. */
  private tell(notice: Notice, watcher: Watcher, change: Change): void {
    if (notice.has(change.path)) return;
    this.rules.checkRead(watcher.playerId, change.path, change.after, this.effort);
    this.effort.add(change, watcher.playerId);
    notice.tell(change.path, change.version, change.after);
  }

  private tellMember(notice: Notice, watch: QueryWatch, change: Change, was: boolean, is: boolean): void {
    const id = change.path.at(-1)!;
    if (is) this.tell(notice, watch.watcher, change);
    if (is && !was) notice.queries.push([watch.id, { added: [id] }]);
    if (was && !is) notice.queries.push([watch.id, { removed: [id] }]);
  }

  /** `maxText` limits the characters that may be read for documents that move up. */
  private tellLimited(
    notice: Notice,
    { id, watcher, limited }: QueryWatch,
    changes: readonly Change[],
    maxText: number,
  ): void {
    if (!limited) return;
    const { missing } = limited;
    if (missing) {
      const found = this.rules.query(watcher.playerId, missing, this.store, maxText);
      limited.fill(found);
      for (const document of found) notice.tell(document.path, document.version, document.data);
    }
    for (const change of changes) if (limited.has(change.path.at(-1)!)) this.tell(notice, watcher, change);
    const { added, removed } = limited.takeNews();
    if (added.length + removed.length > 0) notice.queries.push([id, { added, removed }]);
  }

  /** Ends only this watch if the player may no longer read the document, or if its query fails. */
  private guarded(
    watch: DocumentWatch | QueryWatch,
    noticeFor: (watcher: Watcher) => Notice,
    action: () => void,
  ): void {
    try {
      action();
    } catch (error) {
      this.release(watch.watcher, watch.id);
      noticeFor(watch.watcher).refused.push([watch.id, errorText(error)]);
    }
  }

  /**
   * Releases the id's previous watch and checks the limits. Called before anything is read, so that a refused watch
   * costs nothing.
   */
  private makeRoom(watcher: Watcher, id: number, length: number): void {
    this.release(watcher, id);
    const held = this.held.get(watcher);
    if (held && (held.releases.size >= maxWatches || held.length + length > maxWatchLength)) {
      throw new BackendError('resource-exhausted', 'Too many watches at once');
    }
  }

  /**
   * Returns the key under which a query is kept. One that filters by a text, such as a player's id, is kept under that:
   * a change of a game concerns its two players, and must not be compared with the queries of all others.
   */
  private placeOf({ collection, where = [] }: Query): string {
    const fields = this.store.outerIndexes(collection);
    const exact = where.find(
      ({ field, is, value }) =>
        typeof value === 'string' &&
        (is === '==' || is === 'array-contains') &&
        fields.includes(field.join('.')),
    );
    return placeKey(collection, exact && [exact.field.join('.'), String(exact.value)]);
  }

  /** Ends the watches of the player who has most of them beyond their share. */
  private endMost(
    watches: ReadonlySet<DocumentWatch | QueryWatch>,
    shareOf: (playerId: string) => number,
  ): void {
    const players = new Map<string, Array<DocumentWatch | QueryWatch>>();
    for (const watch of watches) {
      const { playerId } = watch.watcher;
      const own = players.get(playerId) ?? [];
      players.set(playerId, own);
      own.push(watch);
    }
    const tooMany = ([playerId, own]: readonly [string, readonly unknown[]]) =>
      own.length - shareOf(playerId);
    const [most] = [...players].sort((one, other) => tooMany(other) - tooMany(one));
    if (!most || tooMany(most) <= 0) return;
    const error = { code: 'resource-exhausted', message: 'Too many watches of the same' } as const;
    for (const { watcher, id } of most[1]) {
      this.release(watcher, id);
      watcher.send({ documents: [], queries: [], refused: [[id, error]] });
    }
  }

  /**
   * Returns how many watches of the same a player can always keep. In a group's collections only members have a share, so
   * that they keep their updates however many strangers watch.
   */
  private sharesIn(watch: DocumentWatch | QueryWatch): (playerId: string) => number {
    if ('path' in watch) return () => maxOfPlayer;
    const above = watch.query.collection.slice(0, -1);
    const names = namesIn(above.length > 0 ? this.store.get(above)?.data : undefined);
    return (playerId) => (names.has(playerId) ? maxOfPlayer : 0);
  }

  private watchesFor({ path, before, after }: Change): QueryWatch[] {
    const collection = path.slice(0, -1);
    const keys = new Set([placeKey(collection)]);
    for (const field of this.store.outerIndexes(collection)) {
      for (const data of [before, after]) {
        for (const value of [data?.[field]].flat()) {
          if (typeof value === 'string') keys.add(placeKey(collection, [field, value]));
        }
      }
    }
    return [...keys].flatMap((key) => [...(this.queries.get(key) ?? [])]);
  }

  private keep<Watch extends DocumentWatch | QueryWatch>(
    table: Map<string, Set<Watch>>,
    key: string,
    watch: Watch,
    queryLength: number,
    members = 0,
  ): void {
    const length = queryLength + members * memberCost;
    const bytes = watchBytes + queryLength * characterBytes + members * memberBytes;
    const held = this.held.get(watch.watcher) ?? { releases: new Map(), length: 0 };
    const watches = table.get(key) ?? new Set();
    table.set(key, watches.add(watch));
    this.held.set(watch.watcher, held);
    held.length += length;
    this.memory.add(watch.watcher, bytes);
    held.releases.set(watch.id, () => {
      held.releases.delete(watch.id);
      held.length -= length;
      this.memory.add(watch.watcher, -bytes);
      watches.delete(watch);
      if (watches.size === 0 && table.get(key) === watches) table.delete(key);
    });
    if (watches.size > maxInPlace) this.endMost(watches, this.sharesIn(watch));
  }
}

/** Returns the texts in a document's fields and lists, among them the ids of its players. */
const namesIn = (data: StoredMap = {}): ReadonlySet<unknown> => new Set(Object.values(data).flat());

const placeKey = (collection: readonly string[], filter: readonly string[] = []) =>
  [collection.join('/'), ...filter].join(' ');

function belongs(query: Query, change: Change, data: StoredMap | undefined): boolean {
  return data !== undefined && matches(query, { id: change.path.at(-1)!, data });
}
