import { BackendError } from '../../src/backend/BackendError';
import type { DocumentPath, Query, StoredMap } from '../../src/backend/Documents';
import type { Changes, ErrorText, MembershipChange } from '../../src/backend/shared/protocol';
import { matches } from '../../src/backend/shared/queries';
import { toText } from '../../src/backend/shared/values';
import { errorText } from '../errorText';
import type { AccessRules } from './AccessRules';
import type { Change } from './Commits';
import type { DocumentStore } from './DocumentStore';
import { LimitedResult } from './LimitedResult';

/** For one client; the game of a keen player has some two hundred. */
const maxWatches = 1000;
/** Characters of all that one client asks for at once. */
const longestWatches = 1024 * 1024;
/** A document in a limited result counts as so many characters. */
const memberCost = 20;

/** A client that watches. */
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
  /** Only where a limit makes the result depend on other documents. */
  readonly limited?: LimitedResult;
}

/** What one commit means to a limited result. */
interface LimitedNews {
  /** Who was in it before. */
  readonly before: ReadonlySet<string>;
  readonly changes: Change[];
}

/** What one client watches. */
interface Held {
  readonly releases: Map<number, () => void>;
  /** How long all its questions are together. */
  length: number;
}

/** Collects what one watcher is told about one commit. */
class Notice implements Changes {
  readonly documents: Array<readonly [string, number, StoredMap | null]> = [];
  readonly queries: Array<readonly [number, MembershipChange]> = [];
  readonly refused: Array<readonly [number, ErrorText]> = [];
  /** Not part of what is sent. */
  readonly #told = new Set<string>();

  tell(path: DocumentPath, version: number, data: StoredMap | undefined): void {
    const key = path.join('/');
    if (this.#told.has(key)) return;
    this.#told.add(key);
    this.documents.push([key, data ? version : 0, data ?? null]);
  }
}

/** Tells clients what changed in the documents and queries that they watch. */
export class LiveQueries {
  private readonly documents = new Map<string, Set<DocumentWatch>>();
  private readonly queries = new Map<string, Set<QueryWatch>>();
  private readonly held = new Map<Watcher, Held>();

  constructor(
    private readonly store: DocumentStore,
    private readonly rules: AccessRules,
  ) {}

  /** `known` is the version that the client still has from before its line was cut. */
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
    // Each change of the collection goes through the whole list.
    const cost = length + (limited ? found.length * memberCost : 0);
    this.makeRoom(watcher, id, cost);
    this.keep(this.queries, query.collection.join('/'), { watcher, id, query, limited }, cost);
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

  /** Runs after each commit. A watcher gets all that it did in one message, so nobody sees half of it. */
  publish(changes: ReadonlyMap<string, Change>): void {
    const notices = new Map<Watcher, Notice>();
    const noticeFor = (watcher: Watcher) => {
      const notice = notices.get(watcher) ?? new Notice();
      notices.set(watcher, notice);
      return notice;
    };
    const limited = new Map<QueryWatch, LimitedNews>();
    for (const [key, change] of changes) {
      for (const watch of this.documents.get(key) ?? []) {
        this.guarded(watch, noticeFor, () => this.tell(noticeFor(watch.watcher), watch.watcher, change));
      }
      for (const watch of this.queries.get(change.path.slice(0, -1).join('/')) ?? []) {
        this.guarded(watch, noticeFor, () => {
          const was = belongs(watch.query, change, change.before);
          const is = belongs(watch.query, change, change.after);
          if (!was && !is) return;
          if (!watch.limited) return this.tellMember(noticeFor(watch.watcher), watch, change, was, is);
          const news = limited.get(watch) ?? { before: watch.limited.ids, changes: [] };
          limited.set(watch, news);
          news.changes.push(change);
          watch.limited.take(change.path.at(-1)!, is ? change.after : undefined);
        });
      }
    }
    for (const [watch, news] of limited) {
      this.guarded(watch, noticeFor, () => this.tellLimited(noticeFor(watch.watcher), watch, news));
    }
    for (const [watcher, notice] of notices) watcher.send(notice);
  }

  private tell(notice: Notice, watcher: Watcher, change: Change): void {
    this.rules.checkRead(watcher.playerId, change.path, change.after, this.store);
    notice.tell(change.path, change.version, change.after);
  }

  private tellMember(notice: Notice, watch: QueryWatch, change: Change, was: boolean, is: boolean): void {
    const id = change.path.at(-1)!;
    if (is) this.tell(notice, watch.watcher, change);
    if (is && !was) notice.queries.push([watch.id, { added: [id] }]);
    if (was && !is) notice.queries.push([watch.id, { removed: [id] }]);
  }

  private tellLimited(notice: Notice, { id, watcher, query, limited }: QueryWatch, news: LimitedNews): void {
    if (!limited) return;
    if (limited.isUncertain) {
      const found = this.rules.query(watcher.playerId, query, this.store);
      limited.fill(found);
      for (const document of found) {
        if (!news.before.has(document.id)) notice.tell(document.path, document.version, document.data);
      }
    }
    const { ids } = limited;
    for (const change of news.changes) if (ids.has(change.path.at(-1)!)) this.tell(notice, watcher, change);
    const added = [...ids].filter((member) => !news.before.has(member));
    const removed = [...news.before].filter((member) => !ids.has(member));
    if (added.length + removed.length > 0) notice.queries.push([id, { added, removed }]);
  }

  /** A watch whose player may not read on, or whose query fails, is over; others go on. */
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

  /** Before anything is looked up: a refusal must cost nothing. */
  private makeRoom(watcher: Watcher, id: number, length: number): void {
    this.release(watcher, id);
    const held = this.held.get(watcher);
    if (held && (held.releases.size >= maxWatches || held.length + length > longestWatches)) {
      throw new BackendError('resource-exhausted', 'Too many watches at once');
    }
  }

  private keep<Watch extends DocumentWatch | QueryWatch>(
    table: Map<string, Set<Watch>>,
    key: string,
    watch: Watch,
    length: number,
  ): void {
    const held = this.held.get(watch.watcher) ?? { releases: new Map(), length: 0 };
    const watches = table.get(key) ?? new Set();
    table.set(key, watches.add(watch));
    this.held.set(watch.watcher, held);
    held.length += length;
    held.releases.set(watch.id, () => {
      held.releases.delete(watch.id);
      held.length -= length;
      watches.delete(watch);
      if (watches.size === 0 && table.get(key) === watches) table.delete(key);
    });
  }
}

function belongs(query: Query, change: Change, data: StoredMap | undefined): boolean {
  return data !== undefined && matches(query, { id: change.path.at(-1)!, data });
}
