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
import { type DocumentWatch, namesIn, type QueryWatch, type Watcher, Watches } from './Watches';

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
  private readonly watches: Watches;
  /** For the present commit. */
  private effort: Effort;

  constructor(
    private readonly store: DocumentStore,
    private readonly rules: AccessRules,
    memory = new WatchMemory(),
  ) {
    this.watches = new Watches(store, memory);
    this.effort = new Effort(store);
  }

  /** `known` is the version that the client has from before a reconnect. */
  watchDocument(watcher: Watcher, id: number, path: DocumentPath, known?: number): Changes {
    const length = path.join('/').length;
    this.watches.makeRoom(watcher, id, length);
    const found = this.store.get(path);
    this.rules.checkRead(watcher.playerId, path, found?.data, this.store);
    this.watches.addDocument({ watcher, id, path }, length);
    const notice = new Notice();
    // Told again if it is missing: a query may have shown it to the client since the client asked.
    if (!found || known !== found.version) notice.tell(path, found?.version ?? 0, found?.data);
    return notice;
  }

  watchQuery(watcher: Watcher, id: number, query: Query, known: ReadonlyMap<string, number>): Changes {
    const { length } = toText(query);
    this.watches.makeRoom(watcher, id, length);
    const found = this.rules.query(watcher.playerId, query, this.store);
    const limited = query.limit === undefined ? undefined : new LimitedResult(query, query.limit, found);
    this.watches.addQuery({ watcher, id, query, limited }, length, limited ? found.length : 0);
    const notice = new Notice();
    for (const document of found) {
      if (known.get(document.id) !== document.version)
        notice.tell(document.path, document.version, document.data);
    }
    notice.queries.push([id, { all: found.map((document) => document.id) }]);
    return notice;
  }

  release(watcher: Watcher, id: number): void {
    this.watches.release(watcher, id);
  }

  releaseAll(watcher: Watcher): void {
    this.watches.releaseAll(watcher);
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
      for (const watch of this.watches.ofDocument(key)) {
        this.guarded(watch, noticeFor, () => this.tell(noticeFor(watch.watcher), watch.watcher, change));
      }
      for (const watch of this.watches.ofQueries(change)) {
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
}

function belongs(query: Query, change: Change, data: StoredMap | undefined): boolean {
  return data !== undefined && matches(query, { id: change.path.at(-1)!, data });
}
