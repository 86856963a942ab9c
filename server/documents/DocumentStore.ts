import type { Database, Statement } from 'better-sqlite3';
import type {
  CollectionPath,
  DocumentPath,
  Query,
  StoredMap,
  StoredValue,
} from '../../src/backend/Documents';
import { arrange, matches } from '../../src/backend/shared/queries';
import { fromText, sameValue, toText, valueAt } from '../../src/backend/shared/values';
import { Timestamp } from '../../src/backend/Timestamp';
import type { DocumentKind } from '../../src/records/DocumentKind';
import { checkSize } from './checks';

export interface StoredDocument {
  readonly id: string;
  readonly path: DocumentPath;
  /** Time of its last change in microseconds; grows with every commit. */
  readonly version: number;
  readonly data: StoredMap;
}

/** What the store has to know of each collection, named without its ids: `games_v1/chat`. */
export type StoredKinds = Readonly<Record<string, Pick<DocumentKind<never>, 'indexes'>>>;

/** Names the collection of a path without the ids in it. */
export function collectionName(path: readonly string[]): string {
  return path.filter((_segment, at) => at % 2 === 0).join('/');
}

/**
 * Documents in SQLite. It runs inside whatever transaction is open; `Commits` opens them.
 * Indexed fields stand in a table of their own, list items one by one, so that `array-contains` finds them too.
 */
export class DocumentStore {
  private readonly statements;
  private readonly ranges = new Map<string, Statement<unknown[], Row>>();

  constructor(
    readonly database: Database,
    private readonly kinds: StoredKinds,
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
    };
    this.refreshIndexes();
  }

  get(path: DocumentPath): StoredDocument | undefined {
    const row = this.statements.get.get(path.slice(0, -1).join('/'), path.at(-1)!);
    return row && read(row);
  }

  query(query: Query): StoredDocument[] {
    const found = this.candidates(query).filter((document) => matches(query, document));
    return arrange(query, found);
  }

  put(
    path: DocumentPath,
    version: number,
    before: StoredMap | undefined,
    after: StoredMap | undefined,
  ): void {
    const collection = path.slice(0, -1).join('/');
    const id = path.at(-1)!;
    if (after) this.statements.put.run(collection, id, version, checkSize(toText(after), path));
    else this.statements.remove.run(collection, id);
    this.reindex(collection, id, before, after);
  }

  lastVersion(): number {
    const last = this.database.prepare('SELECT max(version) AS version FROM documents').get();
    return (last as { version: number | null }).version ?? 0;
  }

  private reindex(collection: string, id: string, before?: StoredMap, after?: StoredMap): void {
    for (const field of this.indexesOf(collection.split('/'))) {
      const old = before && valueAt(before, field);
      const now = after && valueAt(after, field);
      if (sameValue(old, now)) continue;
      const name = field.join('.');
      for (const key of indexKeys(old)) this.statements.unindex.run(collection, name, key, id);
      for (const key of indexKeys(now)) this.statements.index.run(collection, name, key, id);
    }
  }

  /** Documents that can match: through an index where the query allows it, else the whole collection. */
  private candidates(query: Query): StoredDocument[] {
    const collection = query.collection.join('/');
    if (query.ids) {
      return [...new Set(query.ids)].flatMap((id) => this.get([...query.collection, id]) ?? []);
    }
    const indexed = this.indexesOf(query.collection);
    const usable = (query.where ?? []).flatMap((filter) => {
      const isIndexed = indexed.some((field) => field.join('.') === filter.field.join('.'));
      const range = isIndexed && indexRange(filter.is, filter.value);
      return range ? [{ field: filter.field.join('.'), ...range }] : [];
    });
    const first = usable.find((range) => range.exact) ?? usable[0];
    if (!first) return this.statements.all.all(collection).map(read);
    // Both ends of a range narrow it; an exact value needs no company.
    const ranges = first.exact ? [first] : usable.filter(({ field }) => field === first.field);
    return this.indexed(ranges.map(({ condition }) => condition).join(' AND '))
      .all(collection, collection, first.field, ...ranges.flatMap(({ values }) => values))
      .map(read);
  }

  private indexesOf(collection: CollectionPath): ReadonlyArray<readonly string[]> {
    return this.kinds[collectionName(collection)]?.indexes ?? [];
  }

  private indexed(condition: string): Statement<unknown[], Row> {
    const known = this.ranges.get(condition);
    if (known) return known;
    const statement = this.database.prepare<unknown[], Row>(
      `SELECT * FROM documents WHERE collection = ? AND id IN
         (SELECT id FROM fields WHERE collection = ? AND field = ? AND ${condition})`,
    );
    this.ranges.set(condition, statement);
    return statement;
  }

  /** Builds the index anew when a release indexes other fields than the last one. */
  private refreshIndexes(): void {
    const wanted = JSON.stringify(
      Object.entries(this.kinds)
        .flatMap(([name, { indexes }]) => (indexes ? [[name, indexes]] : []))
        .sort(),
    );
    const setting = this.database.prepare<[], { value: string }>(
      "SELECT value FROM settings WHERE name = 'indexes'",
    );
    if (setting.get()?.value === wanted) return;
    this.database.transaction(() => {
      this.database.exec('DELETE FROM fields');
      const keys = this.database.prepare<[], Row>('SELECT collection, id FROM documents').all();
      for (const { collection, id } of keys) {
        if (this.indexesOf(collection.split('/')).length === 0) continue;
        this.reindex(collection, id, undefined, this.get([...collection.split('/'), id])?.data);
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
}

function read(row: Row): StoredDocument {
  const path: CollectionPath = [...row.collection.split('/'), row.id];
  return { id: row.id, path, version: row.version, data: fromText(row.data) as StoredMap };
}

type IndexKey = string | number;

/** Keys sort like the values of one kind; a letter in front keeps the kinds of texts apart. */
function indexKey(value: StoredValue): IndexKey | undefined {
  if (typeof value === 'number') return value;
  if (typeof value === 'string') return `s${value}`;
  if (typeof value === 'boolean') return `b${Number(value)}`;
  if (value === null) return 'n';
  if (value instanceof Timestamp) {
    const seconds = String(value.seconds + 1e12).padStart(14, '0');
    return `t${seconds}${String(value.nanoseconds).padStart(9, '0')}`;
  }
  return undefined;
}

function indexKeys(value: StoredValue | undefined): IndexKey[] {
  if (value === undefined) return [];
  const keys = (Array.isArray(value) ? value : [value]).map(indexKey);
  return keys.filter((key) => key !== undefined);
}

function indexRange(
  comparison: string,
  value: StoredValue,
): { condition: string; values: IndexKey[]; exact: boolean } | undefined {
  if (comparison === 'in') {
    const keys = Array.isArray(value) ? value.map(indexKey) : [];
    if (keys.length === 0 || keys.length > 100 || keys.includes(undefined)) return undefined;
    return { condition: `value IN (${keys.map(() => '?')})`, values: keys as IndexKey[], exact: true };
  }
  const key = indexKey(value);
  if (key === undefined) return undefined;
  if (comparison === '==' || comparison === 'array-contains') {
    return { condition: 'value = ?', values: [key], exact: true };
  }
  if (comparison === '!=') return undefined;
  return { condition: `value ${comparison} ?`, values: [key], exact: false };
}
