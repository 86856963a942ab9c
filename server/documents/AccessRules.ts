import { BackendError } from '../../src/backend/BackendError';
import type { AnyFields, DocumentPath, FieldChange, Query, StoredMap } from '../../src/backend/Documents';
import type { KnownFields } from '../../src/backend/FieldPath';
import { applyWrite } from '../../src/backend/shared/writes';
import { Timestamp } from '../../src/backend/Timestamp';
import type { OpenCommit } from './Commits';
import type { DocumentSource, StoredDocument } from './DocumentSource';
import { collectionName } from './DocumentStore';

export type ReadDocument = <Stored = AnyFields>(
  path: DocumentPath<Stored>,
) => KnownFields<Stored> | undefined;

export interface ReadRequest<Stored = AnyFields> {
  /** The signed-in player who reads. */
  readonly playerId: string;
  readonly path: DocumentPath;
  readonly id: string;
  /** Undefined if there is no such document. For a query, only the fields that its filters determine. */
  readonly data: KnownFields<Stored> | undefined;
  /** Most documents that a query can return. */
  readonly limit: number;
  readonly get: ReadDocument;
}

/** `Stored` has the field names of the written document's kind. */
export interface WriteRequest<Stored = AnyFields> {
  readonly playerId: string;
  readonly path: DocumentPath;
  readonly id: string;
  /** Undefined if the write creates the document. */
  readonly before: KnownFields<Stored> | undefined;
  /** Undefined if the write deletes the document. */
  readonly after: KnownFields<Stored> | undefined;
  readonly now: Timestamp;
  /** Return other documents as they were before this write or batch, and as they are after it. */
  readonly getBefore: ReadDocument;
  readonly getAfter: ReadDocument;
}

/**
 * What players may do with the documents of a collection. Everything else is refused.
 *
 * `read` also decides about queries, before anything is read: it gets a document with only those fields that the
 * query's `==` and `array-contains` filters determine, and with the id `*`. So if a field decides who may read,
 * queries must filter by that field: with `read: ({ playerId, data }) => data?.createdBy === playerId`, a query with
 * `createdBy == <own id>` is allowed. Without that filter it is refused, even if it would only find the player's own
 * documents. After that, `read` is called for each document in the result, and for each one that is added or changed
 * in a live query.
 */
export interface CollectionRules<Stored = AnyFields> {
  read(request: ReadRequest<Stored>): boolean;
  write(request: WriteRequest<Stored>): boolean;
  /** Corrects what a player writes, before `write` is asked. */
  correct?(before: StoredMap | undefined, after: StoredMap, now: Timestamp): StoredMap;
}

/** Rules by collection, without ids: `games_v1/chat`. Collections without rules are closed. */
export type RuleTable = Readonly<Record<string, CollectionRules>>;

export class AccessRules {
  private readonly rules: ReadonlyMap<string, CollectionRules>;

  constructor(table: RuleTable) {
    this.rules = new Map(Object.entries(table));
  }

  /** `action` is only used in the error message. */
  checkRead(
    playerId: string,
    path: DocumentPath,
    data: StoredMap | undefined,
    store: Pick<DocumentSource, 'get'>,
    action: 'read' | 'write' = 'read',
    limit = 1,
  ): void {
    const request = {
      playerId,
      path,
      id: path.at(-1)!,
      data,
      limit,
      get: ((at) => store.get(at)?.data) as ReadDocument,
    };
    if (!this.find(path)?.read(request)) refuse(action, path);
  }

  /**
   * Runs a player's query, if its filters limit it to documents that the player may read. Checking only the result
   * wouldn't be enough, since even an empty one tells something about other documents.
   */
  query(playerId: string, query: Query, store: DocumentSource, maxText = maxQueryText): StoredDocument[] {
    const least = leastMatch(query);
    for (const id of query.ids ?? [anyId]) {
      this.checkRead(playerId, [...query.collection, id], least, store, 'read', query.limit ?? Infinity);
    }
    const found = store.query(query, maxText);
    for (const { path, data } of found) this.checkRead(playerId, path, data, store);
    return found;
  }

  /** Returns the document that a player's write stores, with wrong times corrected. */
  correct(path: DocumentPath, before: StoredMap | undefined, after: StoredMap, now: Timestamp): StoredMap {
    return this.find(path)?.correct?.(before, after, now) ?? after;
  }

  /** Checks all writes of a player's commit. */
  checkWrites(playerId: string, commit: OpenCommit): void {
    const getAfter: ReadDocument = (at) => commit.get(at);
    const getBefore = ((at) => {
      const change = commit.changes.get(at.join('/'));
      return change ? change.before : commit.get(at);
    }) as ReadDocument;
    for (const { path, before, after } of commit.changes.values()) {
      const request = {
        playerId,
        path,
        id: path.at(-1)!,
        before,
        after,
        now: commit.now,
        getBefore,
        getAfter,
      };
      if (!this.find(path)?.write(request)) refuse('write', path);
    }
  }

  private find(path: DocumentPath): CollectionRules | undefined {
    return this.rules.get(collectionName(path));
  }
}

/**
 * Most text that one query may read. Queries are synchronous, so a large one blocks all players and fills the memory.
 */
const maxQueryText = 16 * 1024 * 1024;

/** Wildcard for rules that are checked before a query runs. No real id is `*`. */
export const anyId = '*';

/** Returns the fields that all results of the query must have. */
function leastMatch({ where = [] }: Query): StoredMap {
  const certain = where.flatMap(({ field, is, value }): FieldChange[] => {
    if (is === '==') return [[field, value]];
    return is === 'array-contains' ? [[field, [value]]] : [];
  });
  return applyWrite({}, { kind: 'update', path: [], changes: certain }, Timestamp.now()) ?? {};
}

function refuse(action: string, path: DocumentPath): never {
  throw new BackendError('permission-denied', `Not allowed to ${action} ${path.join('/')}`);
}
