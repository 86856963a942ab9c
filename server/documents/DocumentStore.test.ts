import SQLite from 'better-sqlite3';
import { expect, it } from 'vitest';
import type { Comparison, StoredMap, StoredValue } from '../../src/backend/Documents';
import { Timestamp } from '../../src/backend/Timestamp';
import { DocumentStore } from './DocumentStore';

/** Always the same sequence, so that a failure can be looked at again. */
function dice(seed: number): (sides: number) => number {
  let state = seed;
  return (sides) => {
    state = (state * 48_271) % 2_147_483_647;
    return state % sides;
  };
}

const samples: readonly StoredValue[] = [
  null,
  true,
  false,
  -3,
  0,
  0.5,
  12,
  '',
  'a',
  'ab',
  '\uffff',
  '🎨',
  new Timestamp(-5, 3),
  new Timestamp(7, 999_999_999),
  new Timestamp(1_800_000_000),
  ['a', 12],
  ['a', 'a', null],
  { a: 1 },
];

it('finds the same documents with indexes as without, also after the indexes changed', () => {
  const roll = dice(20);
  const pick = <Value>(values: readonly Value[]) => values[roll(values.length)]!;
  const plain = new DocumentStore(new SQLite(':memory:'), {});
  const database = new SQLite(':memory:');
  const indexed = new DocumentStore(database, { things: { indexes: [['b', 'c']] } });
  for (let step = 1; step <= 600; step++) {
    const path = ['things', `id${roll(150)}`];
    const data: StoredMap = { a: pick(samples), b: { c: pick(samples) } };
    if (roll(4) === 0) delete data.a;
    const after = roll(5) === 0 ? undefined : data;
    for (const store of [plain, indexed]) store.put(path, step, store.get(path)?.data, after);
  }
  const comparisons: Comparison[] = ['==', '!=', '<', '<=', '>', '>=', 'array-contains', 'in'];
  const compare = (store: DocumentStore) => {
    let found = 0;
    for (let round = 0; round < 400; round++) {
      const is = pick(comparisons);
      const value = is === 'in' ? [pick(samples), pick(samples)] : pick(samples);
      const field = pick([['a'], ['b', 'c']]);
      const end = { field, is: '<=' as const, value: pick(samples) };
      const query = {
        collection: ['things'],
        where: [{ field, is, value }, ...(roll(4) === 0 ? [end] : [])],
      };
      const ids = (from: DocumentStore) => from.query(query).map(({ id }) => id);
      found += ids(plain).length;
      expect([query, ids(store)]).toEqual([query, ids(plain)]);
    }
    expect(found).toBeGreaterThan(1000);
  };
  compare(indexed);
  compare(new DocumentStore(database, { things: { indexes: [['a'], ['d']] } }));
});
