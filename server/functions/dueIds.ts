import type { CollectionPath, Filter } from '../../src/backend/Documents';
import type { OpenCommit } from '../documents/Commits';

/** The job asks again until nothing is due. */
const maxAtOnce = 100;

/**
 * Returns the ids of documents for which the filter says that their time has come, oldest first. Leaves out those that
 * have failed, so that they don't hold up the others.
 */
export const dueIds = <Stored>(
  documents: OpenCommit,
  collection: CollectionPath<Stored>,
  filter: Filter<Stored>,
  failed: ReadonlySet<string>,
): string[] =>
  documents
    .query({
      collection,
      where: [filter],
      orderBy: [{ field: filter.field }],
      limit: maxAtOnce + failed.size,
    })
    .flatMap(({ id }) => (failed.has(id) ? [] : [id]));
