import type { Documents } from '../../backend/Documents';
import type { Timestamp } from '../../backend/Timestamp';
import { TypedCollection } from '../../backend/TypedCollection';
import { collectionPath } from '../../records/documentPath';
import { readMap, readText } from '../../records/fields';
import { readTime } from '../../records/readTime';
import { where } from '../../records/where';

/** A drawing for a list, without its strokes. */
export interface ListedDrawing {
  readonly id: string;
  readonly word: string;
  readonly createdAt: Timestamp;
}

/** The access rules of a hosted project allow at most this many drawings in a query. */
export const ownDrawingsPageSize = 10;

/** Returns the player's next drawings after the given one, newest first. */
export function ownDrawingsPage(
  documents: Documents,
  playerId: string,
  after?: ListedDrawing,
): Promise<readonly ListedDrawing[]> {
  const drawings = new TypedCollection(documents, collectionPath('drawings_v3'), {
    read: (data, id): ListedDrawing => {
      const meta = readMap(data, 'meta');
      // Reads only what is shown: a drawing that can't be read would make the page shorter, and a short page ends the
      // list.
      return { id, word: readText(readMap(meta, 'w'), 'word'), createdAt: readTime(meta, 'ct') };
    },
    write: () => {
      throw new Error('A list does not change drawings');
    },
  });
  return drawings.query({
    where: [where('drawings_v3', 'pid', '==', playerId)],
    orderBy: [{ field: ['meta', 'ct'], descending: true }],
    limit: ownDrawingsPageSize,
    ...(after && { startAfter: [after.createdAt] }),
  });
}
