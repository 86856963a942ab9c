import type { CollectionPath, Query } from '../../src/backend/Documents';
import { Timestamp } from '../../src/backend/Timestamp';
import { collections } from '../../src/records/collections';
import type { DocumentKind } from '../../src/records/DocumentKind';
import type { OpenCommit } from '../documents/Commits';
import type { FunctionScope, FunctionTopic } from './Functions';

const daySeconds = 24 * 3600;
const maxAtOnce = 300;

const kinds = Object.entries<Pick<DocumentKind<unknown, unknown>, 'expires'>>(collections);

function expiredIn(documents: OpenCommit, name: string, limit: number): Query | undefined {
  const expires = kinds.find(([kind]) => kind === name)?.[1].expires;
  if (!expires) return undefined;
  const { field, days } = expires;
  const value = new Timestamp(documents.now.seconds - days * daySeconds);
  const collection: CollectionPath = [name];
  return { collection, where: [{ field, is: '<', value }], orderBy: [{ field }], limit };
}

/** Returns the collections with expired documents. */
const dueCollections = ({ documents }: FunctionScope): string[] =>
  kinds.flatMap(([name]) => {
    const query = expiredIn(documents, name, 1);
    return query && documents.query(query).length > 0 ? [name] : [];
  });

function deleteExpired({ documents }: FunctionScope, name: string): void {
  const query = expiredIn(documents, name, maxAtOnce);
  for (const { path } of query ? documents.query(query) : []) documents.delete(path);
}

export const deletingExpired = 'delete expired documents';

/** Deletes documents that nothing needs any more, as `expires` in `src/records/collections.ts` says. */
export const expiry: FunctionTopic = {
  jobs: [{ name: deletingExpired, everySeconds: 60, due: dueCollections, run: deleteExpired }],
};
