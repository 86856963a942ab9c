import { BackendError } from '../../src/backend/BackendError';
import type { AnyFields, DocumentPath, FieldChange, Query, StoredMap } from '../../src/backend/Documents';
import type { KnownFields } from '../../src/backend/FieldPath';
import { applyWrite } from '../../src/backend/shared/writes';
import { Timestamp } from '../../src/backend/Timestamp';
import type { OpenCommit } from './Commits';
import type { DocumentSource, StoredDocument } from './DocumentSource';
import { collectionName } from './DocumentStore';

type ReadDocument = <Stored = AnyFields>(path: DocumentPath<Stored>) => KnownFields<Stored> | undefined;

export interface ReadRequest<Stored = AnyFields> {
  /** The signed-in player who asks. */
  readonly playerId: string;
  readonly path: DocumentPath;
  readonly id: string;
  /** Undefined when there is no such document; for a query, as much as its filters make certain. */
  readonly data: KnownFields<Stored> | undefined;
  readonly get: ReadDocument;
}

/** `Stored` names the fields of the kind that is written. */
export interface WriteRequest<Stored = AnyFields> {
  readonly playerId: string;
  readonly path: DocumentPath;
  readonly id: string;
  /** Undefined when the write creates the document. */
  readonly before: KnownFields<Stored> | undefined;
  /** Undefined when the write deletes the document. */
  readonly after: KnownFields<Stored> | undefined;
  readonly now: Timestamp;
  /** Other documents as they were before this write or batch, and as they are after it. */
  readonly getBefore: ReadDocument;
  readonly getAfter: ReadDocument;
}

/**
 * What players may do with the documents of one collection. What is not allowed is refused.
 *
 * `read` also decides about queries, and before anything was looked up: it is asked about a document that holds
 * only what the query's own `==` and `array-contains` filters make certain, under the id `*`. Where readers are
 * named in a field, a list therefore has to ask for them: with
 * `read: ({ playerId, data }) => data?.createdBy === playerId`, a query with `createdBy == <own id>` passes, and one
 * without it is refused, even if all that it would find is the player's own. Then each document found is checked
 * as it is, and in a live query each one that comes or changes.
 */
export interface CollectionRules<Stored = AnyFields> {
  read(request: ReadRequest<Stored>): boolean;
  write(request: WriteRequest<Stored>): boolean;
}

/** Rules by collection, named without ids: `games_v1/chat`. A collection without rules is closed. */
export type RuleTable = Readonly<Record<string, CollectionRules>>;

export class AccessRules {
  private readonly rules: ReadonlyMap<string, CollectionRules>;

  constructor(table: RuleTable) {
    this.rules = new Map(Object.entries(table));
  }

  /** `action` is what the player is told that they may not do. */
  checkRead(
    playerId: string,
    path: DocumentPath,
    data: StoredMap | undefined,
    store: DocumentSource,
    action: 'read' | 'write' = 'read',
  ): void {
    const request = {
      playerId,
      path,
      id: path.at(-1)!,
      data,
      get: ((at) => store.get(at)?.data) as ReadDocument,
    };
    if (!this.find(path)?.read(request)) refuse(action, path);
  }

  /**
   * Carries out a player's query. Its own filters have to keep it to documents that the player may read: if only
   * what was found counted, an empty answer would tell what stands in the others.
   */
  query(playerId: string, query: Query, store: DocumentSource): StoredDocument[] {
    const least = leastMatch(query);
    for (const id of query.ids ?? [anyId]) {
      this.checkRead(playerId, [...query.collection, id], least, store);
    }
    const found = store.query(query, maxText);
    for (const { path, data } of found) this.checkRead(playerId, path, data, store);
    return found;
  }

  /** Checks all that a player's commit did so far. */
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

/** How much text a player's query may read: nobody else is served meanwhile, and the answer lies in the memory. */
const maxText = 16 * 1024 * 1024;

/** Stands for any document of a collection; no player is called that. */
export const anyId = '*';

/** What the query's filters say for certain about each document that it finds. */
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
