import type { Documents } from '../../backend/Documents';
import type { Timestamp } from '../../backend/Timestamp';
import { TypedCollection } from '../../backend/TypedCollection';
import { collectionPath } from '../../records/documentPath';
import { readMap, readText } from '../../records/fields';
import { readTime } from '../../records/readTime';
import { where } from '../../records/where';

/** A drawing in a list, without its strokes. */
export interface ListedDrawing {
  readonly id: string;
  readonly word: string;
  readonly createdAt: Timestamp;
}

/** A hosted project allows no longer lists of drawings. */
export const ownDrawingsPageSize = 10;

/** The player's next drawings after the given one, the newest first. Fails when they can't be read. */
export function ownDrawingsPage(
  documents: Documents,
  playerId: string,
  after?: ListedDrawing,
): Promise<readonly ListedDrawing[]> {
  const drawings = new TypedCollection(documents, collectionPath('drawings_v3'), {
    read: (data, id): ListedDrawing => {
      const meta = readMap(data, 'meta');
      // No more than is shown: a drawing that can't be read makes its page short, which ends the list.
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
