import { beforeAll, describe, expect, it, vi } from 'vitest';
import type { Backend } from '../Backend';
import {
  arrayRemove,
  arrayUnion,
  type DocumentSnapshot,
  deleteField,
  increment,
  type Query,
  serverTime,
} from '../Documents';
import { Timestamp } from '../Timestamp';
import { values } from './values';

type Phone = Pick<Backend, 'documents'>;

export interface DocumentsTestSetup {
  /** Returns the phones of two signed-in players. Both may use `things` and their `parts`, and nothing else. */
  start(): Promise<readonly [Phone, Phone]>;
  /** Nanoseconds, as finely as the backend stores them. */
  readonly finestTime: number;
  /** How often each phone increments a counter. Few for a remote backend, where a thousand would take hours. */
  readonly counts: number;
}

/** Tests that the documents of every backend have to pass. */
export function documentsContract({ start, finestTime, counts }: DocumentsTestSetup): void {
  let alice: Phone;
  let bob: Phone;
  beforeAll(async () => {
    [alice, bob] = await start();
  });

  const newPath = () => ['things', alice.documents.newId()];

  describe('documents', () => {
    it('keeps values as they are and tells missing from failed', async () => {
      const path = newPath();
      expect(await alice.documents.get(path)).toMatchObject({ exists: false, data: undefined });
      const data = {
        text: 'ä 🎨',
        real: 0.5,
        none: null,
        list: [1, [2], { a: true }],
        at: new Timestamp(12, finestTime),
      };
      await alice.documents.set(path, data);
      const found = await bob.documents.get(path);
      expect(found.data).toEqual(data);
      expect(found.data?.at).toBeInstanceOf(Timestamp);
      await expect(bob.documents.get(['closed', 'x'])).rejects.toMatchObject({ code: 'permission-denied' });
      await expect(bob.documents.get(['unknown', 'x'])).rejects.toMatchObject({ code: 'permission-denied' });
    });

    it('updates named fields only, by paths that may hold dots, and works markers out', async () => {
      const path = newPath();
      await expect(alice.documents.update(path, [[['a'], 1]])).rejects.toMatchObject({ code: 'not-found' });
      await alice.documents.set(path, { feature: null, keep: 'me', count: 1, tags: ['a', 'b'], gone: 1 });
      await alice.documents.update(path, [
        [['feature', 'x.y', 'z'], 3],
        [['count'], increment(4)],
        [['tags'], arrayUnion('b', 'c')],
        [['gone'], deleteField()],
        [['at'], serverTime()],
      ]);
      await alice.documents.update(path, [[['tags'], arrayRemove('a')]]);
      const { data } = await alice.documents.get(path);
      expect(data).toEqual({
        feature: { 'x.y': { z: 3 } },
        keep: 'me',
        count: 5,
        tags: ['b', 'c'],
        at: expect.any(Timestamp),
      });
    });

    it('answers queries', async () => {
      const collection = [...newPath(), 'parts'];
      const sizes = { a: 3, b: 1, c: 2, d: 2 };
      const batch = alice.documents.batch();
      for (const [id, size] of Object.entries(sizes))
        batch.set([...collection, id], { size, tags: [id, 'all'] });
      await batch.set([...collection, 'bare'], { other: 1 }).commit();
      const ask = async (query: Omit<Query, 'collection'>) =>
        (await bob.documents.query({ collection, ...query })).map(({ id }) => id).join('');
      const bySize = { orderBy: [{ field: ['size'] }] };
      expect(await ask({ where: [{ field: ['size'], is: '>', value: 1 }] })).toBe('acd');
      expect(await ask({ where: [{ field: ['size'], is: '!=', value: 2 }] })).toBe('ab');
      expect(await ask({ where: [{ field: ['size'], is: 'in', value: [1, 3] }] })).toBe('ab');
      expect(await ask({ where: [{ field: ['tags'], is: 'array-contains', value: 'c' }] })).toBe('c');
      expect(await ask({ ids: ['d', 'a', 'zz'] })).toBe('ad');
      expect(await ask({ ...bySize, limit: 3 })).toBe('bcd');
      expect(await ask({ ...bySize, startAfter: [2] })).toBe('a');
      expect(await ask({ ...bySize, endBefore: [3] })).toBe('bcd');
      expect(await ask({ orderBy: [{ field: ['size'], descending: true }, { field: ['tags'] }] })).toBe(
        'acdb',
      );
    });

    it('writes a batch whole or not at all', async () => {
      const [first, missing] = [newPath(), newPath()];
      const batch = alice.documents
        .batch()
        .set(first, { a: 1 })
        .update(missing, [[['a'], 1]]);
      await expect(batch.commit()).rejects.toMatchObject({ code: 'not-found' });
      expect((await alice.documents.get(first)).exists).toBe(false);
    });

    it('loses nothing when transactions meet', async () => {
      const path = newPath();
      await alice.documents.set(path, { count: 0 });
      const count = async (phone: Phone) => {
        for (let turn = 0; turn < counts; turn++) {
          await phone.documents.transaction(async (transaction) => {
            const { data } = await transaction.get(path);
            transaction.update(path, [[['count'], Number(data?.count) + 1]]);
          });
        }
      };
      await Promise.all([count(alice), count(bob)]);
      expect((await alice.documents.get(path)).data).toEqual({ count: 2 * counts });
    }, 120_000);
  });

  describe('watches', () => {
    it('gives the first value of a missing document, then each change, before the write resolves', async () => {
      const path = newPath();
      const [own, other] = [values<DocumentSnapshot>(), values<DocumentSnapshot>()];
      alice.documents.watchDocument(path, own.push);
      const release = bob.documents.watchDocument(path, other.push);
      await own.next((document) => !document.exists);
      await other.next((document) => !document.exists);
      const write = alice.documents.set(path, { size: 1, at: serverTime() });
      await Promise.resolve();
      expect(own.seen.at(-1)?.data).toEqual({ size: 1, at: expect.any(Timestamp) });
      await write;
      expect(own.seen.at(-1)?.data).toEqual({ size: 1, at: expect.any(Timestamp) });
      await other.next((document) => document.data?.size === 1);
      release();
      await alice.documents.delete(path);
      await alice.documents.get(path);
      expect((await bob.documents.get(path)).exists).toBe(false);
      expect(own.seen.at(-1)?.exists).toBe(false);
      expect(other.seen).toHaveLength(2);
    });

    it('keeps a limited query right when documents come, change and go', async () => {
      const collection = [...newPath(), 'parts'];
      const seen = values<string>();
      bob.documents.watchQuery(
        {
          collection,
          where: [{ field: ['size'], is: '>', value: 0 }],
          orderBy: [{ field: ['size'] }],
          limit: 2,
        },
        (documents) => seen.push(documents.map(({ id }) => id).join('')),
      );
      await seen.next((ids) => ids === '');
      for (const [id, size] of Object.entries({ c: 3, b: 2, a: 1 })) {
        await alice.documents.set([...collection, id], { size });
      }
      await seen.next((ids) => ids === 'ab');
      await alice.documents.delete([...collection, 'a']);
      await seen.next((ids) => ids === 'bc');
      await alice.documents.update([...collection, 'b'], [[['size'], 0]]);
      await vi.waitFor(() => expect(seen.seen).toEqual(['', 'c', 'bc', 'ab', 'bc', 'c']));
    });
  });
}
