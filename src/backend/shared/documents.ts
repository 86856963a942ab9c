import { BackendError } from '../BackendError';
import type { DocumentPath, DocumentSnapshot, Query, StoredMap, WriteBatch, WriteMap } from '../Documents';
import { fieldChanges } from '../FieldChanges';
import { arrange, type Found } from './queries';
import { sameValue } from './values';
import type { Write } from './writes';

/** Helpers for the documents of all backends, on the game's side. */

export const joined = (path: readonly string[]) => path.join('/');

export function snapshot(path: DocumentPath, data: StoredMap | undefined): DocumentSnapshot {
  return { id: path.at(-1)!, path, exists: data !== undefined, data };
}

/** Sorts a query's result. Documents that haven't changed since the last result stay the same objects. */
export function resultOf(
  query: Query,
  found: readonly Found[],
  last: readonly DocumentSnapshot[] = [],
): DocumentSnapshot[] {
  const before = new Map(last.map((document) => [document.id, document]));
  return arrange(query, found).map(({ id, data }) => {
    const known = before.get(id);
    return known && sameValue(known.data, data) ? known : snapshot([...query.collection, id], data);
  });
}

export const isSameResult = (one: readonly DocumentSnapshot[], other?: readonly DocumentSnapshot[]) =>
  other?.length === one.length && one.every((found, at) => found === other[at]);

export function collect(writes: Write[]): WriteBatch {
  return {
    set(path, data) {
      writes.push({ kind: 'set', path, data: data as WriteMap });
      return this;
    },
    update(path, changes) {
      writes.push({ kind: 'update', path, changes: fieldChanges(changes) });
      return this;
    },
    delete(path) {
      writes.push({ kind: 'delete', path });
      return this;
    },
  };
}

/** Repeats a transaction after a short pause as long as it conflicts with others. */
export async function retryOnConflict<Answer>(attempts: number, run: () => Promise<Answer>): Promise<Answer> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await run();
    } catch (error) {
      const isConflict = error instanceof BackendError && error.code === 'aborted';
      if (!isConflict || attempt >= attempts) throw error;
    }
    await new Promise((resolve) => setTimeout(resolve, Math.random() * Math.min(2 ** attempt, 200)));
  }
}

export const readsFirst = () =>
  new BackendError('failed-precondition', 'A transaction reads first, then writes');

/**
 * Rejects as soon as the signal aborts. Only for the reading part of a transaction, where nothing has to be undone.
 */
export function unlessAborted<Answer>(work: Promise<Answer>, signal?: AbortSignal): Promise<Answer> {
  if (!signal) return work;
  return new Promise((resolve, reject) => {
    const leave = () => reject(new BackendError('unavailable', 'The transaction was taken back'));
    if (signal.aborted) leave();
    signal.addEventListener('abort', leave, { once: true });
    work.then(resolve, reject);
  });
}

export function reportRefused(error: unknown): void {
  console.error('A watch was refused', error);
}
