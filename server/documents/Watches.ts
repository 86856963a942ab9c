import { BackendError } from '../../src/backend/BackendError';
import type { DocumentPath, Query, StoredMap } from '../../src/backend/Documents';
import type { Changes } from '../../src/backend/shared/protocol';
import type { WatchMemory } from '../WatchMemory';
import type { Change } from './Commits';
import type { DocumentStore } from './DocumentStore';
import type { LimitedResult } from './LimitedResult';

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

/** A client with watches. */
export interface Watcher {
  readonly playerId: string;
  send(changes: Changes): void;
}

export interface DocumentWatch {
  readonly watcher: Watcher;
  readonly id: number;
  readonly path: DocumentPath;
}

export interface QueryWatch {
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

/** Keeps who watches what, and limits how much one client, one player and all together can watch. */
export class Watches {
  private readonly documents = new Map<string, Set<DocumentWatch>>();
  private readonly queries = new Map<string, Set<QueryWatch>>();
  private readonly held = new Map<Watcher, Held>();

  constructor(
    private readonly store: DocumentStore,
    private readonly memory: WatchMemory,
  ) {}

  ofDocument(key: string): Iterable<DocumentWatch> {
    return this.documents.get(key) ?? [];
  }

  /** Returns all queries whose result the change may concern. */
  ofQueries({ path, before, after }: Change): QueryWatch[] {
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

  /**
   * Releases the id's previous watch and checks the limits. Called before anything is read, so that a refused watch
   * costs nothing.
   */
  makeRoom(watcher: Watcher, id: number, length: number): void {
    this.release(watcher, id);
    const held = this.held.get(watcher);
    if (held && (held.releases.size >= maxWatches || held.length + length > maxWatchLength)) {
      throw new BackendError('resource-exhausted', 'Too many watches at once');
    }
  }

  addDocument(watch: DocumentWatch, length: number): void {
    this.keep(this.documents, watch.path.join('/'), watch, length);
  }

  /** `members` is the length of a limited result. */
  addQuery(watch: QueryWatch, length: number, members: number): void {
    // Counted, too, since each change in the collection has to be compared with all of them.
    this.makeRoom(watch.watcher, watch.id, length + members * memberCost);
    this.keep(this.queries, this.placeOf(watch.query), watch, length, members);
  }

  release(watcher: Watcher, id: number): void {
    this.held.get(watcher)?.releases.get(id)?.();
  }

  releaseAll(watcher: Watcher): void {
    for (const release of this.held.get(watcher)?.releases.values() ?? []) release();
    this.held.delete(watcher);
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
export const namesIn = (data: StoredMap = {}): ReadonlySet<unknown> => new Set(Object.values(data).flat());

const placeKey = (collection: readonly string[], filter: readonly string[] = []) =>
  [collection.join('/'), ...filter].join(' ');
