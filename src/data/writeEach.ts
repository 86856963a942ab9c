import type { Documents, WriteBatch } from '../backend/Documents';

/** The backend refuses more new documents in one request. */
const mostAtOnce = 50;

/** Makes a write for each item, however many there are. They are sent at once, but in several requests. */
export async function writeEach<Item>(
  documents: Documents,
  items: readonly Item[],
  write: (batch: WriteBatch, item: Item) => void,
): Promise<void> {
  const parts: Array<Promise<void>> = [];
  for (let at = 0; at < items.length; at += mostAtOnce) {
    const batch = documents.batch();
    for (const item of items.slice(at, at + mostAtOnce)) write(batch, item);
    parts.push(batch.commit());
  }
  await Promise.all(parts);
}
