import type { Database, Statement } from 'better-sqlite3';
import { BackendError } from '../../src/backend/BackendError';
import type { CollectionPath, DocumentPath, Query, StoredMap } from '../../src/backend/Documents';
import { arrange, matches } from '../../src/backend/shared/queries';
import { fromText, toText } from '../../src/backend/shared/values';
import type { IndexesAndOwner } from '../../src/records/DocumentKind';
import { attempt } from '../attempt';
import { checkSize, refuse } from './checks';
import type { DocumentSource, StoredDocument } from './DocumentSource';
import { missingIndex } from './missingIndex';
import { OwnerIndex } from './OwnerIndex';
import { type Indexes, indexKeys, indexNames, keyFormat, planQuery } from './queryPlan';

const maxLookups = 300;
/** Characters after which only a part of a player's documents is returned. More would block all players. */
const maxOwnedText = 3 * 1024 * 1024;
/** Characters that reading a document costs in addition to its text. */
const documentCost = 1600;

/** Indexes and owners of the collections, by name without ids: `games_v1/chat`. */
export type StoredKinds = Readonly<Record<string, Indexes & Partial<Pick<IndexesAndOwner, 'owner'>>>>;

/** Returns the collection's name without ids. */
export function collectionName(path: readonly string[]): string {
  return path.filter((_segment, at) => at % 2 === 0).join('/');
}

/**
 * Stores documents in SQLite, within the open transaction (see `Commits`). Indexed fields have a table of their own,
 * with a row for each item of a list, so that `array-contains` can use it.
 */
export class DocumentStore implements DocumentSource {
  /** Characters read and written so far. */
  worked = 0;
  /** The value of `worked` from which on the current request counts as long. */
  private longFrom = Number.POSITIVE_INFINITY;
  private readonly owners: OwnerIndex;
  private readonly statements;
  private readonly lookups = new Map<string, Statement<unknown[], Row>>();

  constructor(
    readonly database: Database,
    private readonly kinds: StoredKinds,
    private readonly options: { readonly refuseUnindexed?: boolean } = {},
  ) {
    database.exec(`
      CREATE TABLE IF NOT EXISTS documents (
        collection TEXT NOT NULL, id TEXT NOT NULL, version INTEGER NOT NULL, data TEXT NOT NULL,
        PRIMARY KEY (collection, id)
      );
      CREATE TABLE IF NOT EXISTS fields (
        collection TEXT NOT NULL, field TEXT NOT NULL, value BLOB, id TEXT NOT NULL,
        PRIMARY KEY (collection, field, value, id)
      ) WITHOUT ROWID;
      CREATE TABLE IF NOT EXISTS settings (name TEXT PRIMARY KEY, value TEXT NOT NULL);
    `);
    this.owners = new OwnerIndex(database);
    this.statements = {
      get: database.prepare<[string, string], Row>('SELECT * FROM documents WHERE collection = ? AND id = ?'),
      all: database.prepare<[string], Row>('SELECT * FROM documents WHERE collection = ? ORDER BY id'),
      put: database.prepare(
        'INSERT OR REPLACE INTO documents (collection, id, version, data) VALUES (?, ?, ?, ?)',
      ),
      remove: database.prepare('DELETE FROM documents WHERE collection = ? AND id = ?'),
      index: database.prepare(
        'INSERT OR IGNORE INTO fields (collection, field, value, id) VALUES (?, ?, ?, ?)',
      ),
      unindex: database.prepare(
        'DELETE FROM fields WHERE collection = ? AND field = ? AND value = ? AND id = ?',
      ),
      count: database
        .prepare<[string, string, string, number], number>(
          'SELECT count(*) FROM (SELECT 1 FROM fields WHERE collection = ? AND field = ? AND value = ? LIMIT ?)',
        )
        .pluck(),
      below: database.prepare<[string, string, number], Row>(
        'SELECT * FROM documents WHERE collection > ? AND collection < ? LIMIT ?',
      ),
    };
    this.refreshIndexes();
  }

  /** Starts a request. It counts as long when it has read and written more than `most` characters. */
  begin(most = Number.POSITIVE_INFINITY): void {
    this.longFrom = this.worked + most;
  }

  /**
   * Access rules treat any error as a refusal, also the one of `checkWork`. So this has to be checked again before a
   * result is stored or sent.
   */
  get takesLong(): boolean {
    return this.worked > this.longFrom;
  }

  checkWork(): void {
    if (this.takesLong) throw new BackendError('unavailable', 'This takes longer');
  }

  private work(length: number): void {
    this.worked += length;
    this.checkWork();
  }

  get(path: DocumentPath): StoredDocument | undefined {
    const row = this.statements.get.get(path.slice(0, -1).join('/'), path.at(-1)!);
    this.work(row?.data.length ?? 0);
    return row && read(row);
  }

  query(query: Query, mostText = Number.POSITIVE_INFINITY): StoredDocument[] {
    if (this.options.refuseUnindexed) this.checkIndexes(query);
    const { rows, index, isSorted } = this.candidates(query);
    let size = 0;
    const open = (row: Row) => {
      size += row.data.length + documentCost;
      if (size > mostText) throw new BackendError('resource-exhausted', 'The question finds too much');
      this.work(row.data.length + documentCost);
      return readOrSkip(row);
    };
    if (index) return arrange(query, firstMatches(query, rows, open, index));
    return arrange(query, allMatches(query, rows, open, isSorted ? query.limit : undefined));
  }

  peek(query: Query): StoredDocument[] {
    return this.query(query);
  }

  ownedBy(playerId: string, most = -1, after?: DocumentPath): StoredDocument[] {
    const end = most < 0 ? Number.POSITIVE_INFINITY : this.worked + maxOwnedText;
    const found: StoredDocument[] = [];
    for (const path of this.owners.pathsOf(playerId, most, after)) {
      if (this.worked > end) break;
      const document = this.get(path);
      if (document) found.push(document);
    }
    return found;
  }

  below(path: DocumentPath, most = -1): StoredDocument[] {
    const key = path.join('/');
    return this.statements.below.all(`${key}/`, `${key}0`, most).map(read);
  }

  put(
    path: DocumentPath,
    version: number,
    before: StoredMap | undefined,
    after: StoredMap | undefined,
  ): void {
    const collection = path.slice(0, -1).join('/');
    const id = path.at(-1)!;
    if (after) {
      const text = checkSize(toText(after), path);
      this.work(text.length);
      this.statements.put.run(collection, id, version, text);
    } else this.statements.remove.run(collection, id);
    this.reindex(collection, id, before, after);
  }

  /** Returns the highest version. The last document in the table has it, since each write puts a document there. */
  lastVersion(): number {
    const last = this.database.prepare('SELECT version FROM documents ORDER BY rowid DESC LIMIT 1').get();
    return (last as { version: number } | undefined)?.version ?? 0;
  }

  private reindex(collection: string, id: string, before?: StoredMap, after?: StoredMap): void {
    const path = [...collection.split('/'), id];
    const kind = this.kindOf(path) ?? {};
    this.owners.change(kind.owner, path, before, after);
    for (const name of indexNames(kind)) {
      const old = new Set(before && indexKeys(name, before));
      const now = new Set(after && indexKeys(name, after));
      for (const key of old) if (!now.has(key)) this.statements.unindex.run(collection, name, key, id);
      for (const key of now) if (!old.has(key)) this.statements.index.run(collection, name, key, id);
    }
  }

  /** Returns the documents that may match, through an index if the query allows it, or else the whole collection. */
  private candidates(query: Query): Candidates {
    const collection = query.collection.join('/');
    if (query.ids) {
      return { rows: [...new Set(query.ids)].flatMap((id) => this.statements.get.get(collection, id) ?? []) };
    }
    const plan = planQuery(
      query,
      this.kindOf(query.collection) ?? {},
      (index, key, most) => this.statements.count.get(collection, index, key, most)!,
    );
    if (plan === 'all') {
      return { rows: this.statements.all.iterate(collection), isSorted: !query.orderBy?.length };
    }
    const { index, conditions, values, order, also } = plan;
    const isAlso = (also ?? []).map(
      ({
        condition,
      }) => ` AND EXISTS (SELECT 1 FROM fields AS other WHERE other.collection = fields.collection
        AND other.field = ? AND other.${condition} AND other.id = fields.id)`,
    );
    const statement = this.indexed(
      [...conditions.map((condition) => ` AND ${condition}`), ...isAlso].join(''),
      also ? 'fields.id' : order && `value ${order}`,
    );
    const others = (also ?? []).flatMap((filter) => [filter.field, ...filter.values]);
    return {
      rows: statement.iterate(collection, index, ...values, ...others),
      ...(order && { index }),
      isSorted: also !== undefined && !query.orderBy?.length,
    };
  }

  /**
   * Refuses queries without an index. SQLite would read the whole collection, and get slower as it grows; a hosted
   * project refuses them. Fails here, so that tests find it.
   */
  private checkIndexes(query: Query): void {
    const name = collectionName(query.collection);
    const missing = this.kinds[name] && missingIndex(query, this.kinds[name]);
    if (!missing) return;
    const list = missing.includes(' ') ? 'compositeIndexes' : 'indexes';
    refuse(
      `A query lacks an index. Add "${missing}" to "${list}" of "${name}" in src/records/collections.ts.`,
    );
  }

  /** Returns the outermost indexed fields of a collection. */
  outerIndexes(collection: CollectionPath): string[] {
    return (this.kindOf(collection)?.indexes ?? []).flatMap(([field = '', ...more]) =>
      more.length === 0 ? [field] : [],
    );
  }

  private kindOf(path: readonly string[]): StoredKinds[string] | undefined {
    return this.kinds[collectionName(path)];
  }

  private indexed(conditions: string, order: string | undefined): Statement<unknown[], Row> {
    const key = `${order}${conditions}`;
    const known = this.lookups.get(key);
    if (known) return known;
    const statement = this.database.prepare<unknown[], Row>(
      order
        ? `SELECT documents.*, value FROM fields CROSS JOIN documents USING (collection, id)
           WHERE collection = ? AND field = ?${conditions} ORDER BY ${order}`
        : `SELECT documents.* FROM documents JOIN
             (SELECT DISTINCT collection, id FROM fields WHERE collection = ? AND field = ?${conditions})
           USING (collection, id)`,
    );
    // Limits the memory, since phones can send any number of different queries.
    if (this.lookups.size >= maxLookups) this.lookups.clear();
    this.lookups.set(key, statement);
    return statement;
  }

  /** Rebuilds all indexes if their definitions have changed since the last release. */
  private refreshIndexes(): void {
    const wanted = JSON.stringify([
      keyFormat,
      Object.entries(this.kinds)
        .map(([name, kind]) => [name, indexNames(kind), kind.owner])
        .sort(),
    ]);
    const setting = this.database.prepare<[], { value: string }>(
      "SELECT value FROM settings WHERE name = 'indexes'",
    );
    if (setting.get()?.value === wanted) return;
    this.database.transaction(() => {
      this.database.exec('DELETE FROM fields');
      this.owners.clear();
      const keys = this.database.prepare<[], Row>('SELECT collection, id FROM documents').all();
      for (const { collection, id } of keys) {
        attempt(`Indexing ${collection}/${id}`, () =>
          this.reindex(collection, id, undefined, this.get([...collection.split('/'), id])?.data),
        );
      }
      this.database.prepare("INSERT OR REPLACE INTO settings VALUES ('indexes', ?)").run(wanted);
    })();
  }
}

interface Row {
  collection: string;
  id: string;
  version: number;
  data: string;
  /** The key in the index, if the document was found through its order. */
  value?: string;
}

/** Documents that may match a query. */
interface Candidates {
  readonly rows: Iterable<Row>;
  /** The index whose order they have. */
  readonly index?: string;
  /** True if they have the query's order. */
  readonly isSorted?: boolean;
}

function read(row: Row): StoredDocument {
  const path: CollectionPath = [...row.collection.split('/'), row.id];
  return { id: row.id, path, version: row.version, data: fromText(row.data) as StoredMap };
}

/** Skips an unreadable document, so that it doesn't hide the others. */
function readOrSkip(row: Row): StoredDocument | undefined {
  try {
    return read(row);
  } catch (error) {
    console.error(`Unreadable document ${row.collection}/${row.id}`, error);
    return undefined;
  }
}

type Open = (row: Row) => StoredDocument | undefined;

function allMatches(
  query: Query,
  rows: Iterable<Row>,
  open: Open,
  most = Number.POSITIVE_INFINITY,
): StoredDocument[] {
  const found: StoredDocument[] = [];
  for (const row of rows) {
    const document = open(row);
    if (document && matches(query, document)) found.push(document);
    if (found.length >= most) break;
  }
  return found;
}

/**
 * Follows the index until the limit is reached. Includes all documents with the same key as the last one, since
 * further orders and the id decide between them.
 */
function firstMatches(query: Query, rows: Iterable<Row>, open: Open, index: string): StoredDocument[] {
  const found: StoredDocument[] = [];
  let last: string | undefined;
  for (const row of rows) {
    if (found.length >= query.limit! && row.value !== last) break;
    const document = open(row);
    // Lists are in the index once more for each item.
    if (!document || indexKeys(index, document.data)[0] !== row.value) continue;
    if (!matches(query, document)) continue;
    found.push(document);
    last = row.value;
  }
  return found;
}
