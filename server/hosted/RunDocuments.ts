import type { DocumentPath, Query, StoredMap } from '../../src/backend/Documents';
import { arrange, matches } from '../../src/backend/shared/queries';
import { toText } from '../../src/backend/shared/values';
import { checkSize } from '../documents/checks';
import type { DocumentSource, StoredDocument } from '../documents/DocumentSource';
import { collectionName, type StoredKinds } from '../documents/DocumentStore';
import type { DeferredLookups } from './DeferredLookups';
import { ownedCollection, ownedEntry } from './ownedDocuments';
import type { TransactionReads } from './TransactionReads';

/** Default for the number of documents below another one. */
const maxBelow = 300;

/** Documents as a run sees them: its own writes on top of what the transaction reads. */
export class RunDocuments implements DocumentSource {
  private readonly written = new Map<string, StoredDocument | undefined>();

  constructor(
    private readonly reads: TransactionReads,
    private readonly lookups: DeferredLookups,
    private readonly kinds: StoredKinds,
  ) {}

  get(path: DocumentPath): StoredDocument | undefined {
    const key = path.join('/');
    if (this.written.has(key)) return this.written.get(key);
    return this.lookups.look(key, undefined, () => this.reads.get(path));
  }

  query(query: Query): StoredDocument[] {
    const { collection, ids, limit } = query;
    if (ids) {
      const named = [...new Set(ids)].flatMap((id) => this.get([...collection, id]) ?? []);
      return arrange(
        query,
        named.filter((document) => matches(query, document)),
      );
    }
    const place = `${collection.join('/')}/`;
    const own = [...this.written].filter(
      ([key]) => key.startsWith(place) && !key.includes('/', place.length),
    );
    // Reads more than the limit, since each document written in this run may have left the result and made space for
    // another one.
    const asked = limit === undefined ? query : { ...query, limit: limit + own.length };
    const found = this.lookups.look<StoredDocument[]>(`? ${toText(asked)}`, [], () => this.find(asked));
    const others = found.filter(({ path }) => !this.written.has(path.join('/')));
    const ours = own.flatMap(([, document]) => (document && matches(query, document) ? [document] : []));
    return arrange(query, [...others, ...ours]);
  }

  peek(query: Query): StoredDocument[] {
    return this.lookups.look<StoredDocument[]>(`peek ${toText(query)}`, [], () => this.reads.peek(query));
  }

  ownedBy(playerId: string, most?: number, after?: DocumentPath): StoredDocument[] {
    const startAfter = after && [ownedEntry(playerId, after.join('/')).at(-1)!];
    const entries = this.query({ collection: ownedCollection(playerId), limit: most, startAfter });
    return entries.flatMap(({ data }) => this.get(String(data.path).split('/')) ?? []);
  }

  put(
    path: DocumentPath,
    version: number,
    _before: StoredMap | undefined,
    after: StoredMap | undefined,
  ): void {
    if (after) checkSize(toText(after), path);
    this.written.set(path.join('/'), after && { id: path.at(-1)!, path, version, data: after });
  }

  below(path: DocumentPath, most = maxBelow): StoredDocument[] {
    const above = `${collectionName(path)}/`;
    const found: StoredDocument[] = [];
    for (const name of Object.keys(this.kinds)) {
      if (!name.startsWith(above) || name.includes('/', above.length)) continue;
      const collection = [...path, name.slice(above.length)];
      if (found.length >= most) break;
      // The same limit in every run. Otherwise each of them would ask for something new.
      for (const document of this.query({ collection, limit: most })) {
        // Those further below come first, since they are only found through this one.
        found.push(...this.below(document.path, most), document);
      }
    }
    return found.slice(0, most);
  }

  private async find(query: Query): Promise<StoredDocument[]> {
    const found = await this.reads.query(query);
    for (const document of found) this.lookups.learn(document.path.join('/'), document);
    return found;
  }
}
