import SQLite from 'better-sqlite3';
import { expect, it, vi } from 'vitest';
import type { Comparison, StoredMap, StoredValue } from '../../src/backend/Documents';
import { Timestamp } from '../../src/backend/Timestamp';
import { DocumentStore } from './DocumentStore';
import { planQuery } from './queryPlan';

/** A random generator with a seed, so that failures can be reproduced. */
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
  const compositeIndexes = ['a -b.c', 'b.c a'];
  const indexed = new DocumentStore(database, { things: { indexes: [['b', 'c']], compositeIndexes } });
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
      const other = { field: ['b', 'c'], is: pick(['==', 'array-contains'] as const), value: pick(samples) };
      const descending = roll(2) === 0;
      const orderBy = [{ field: pick([['a'], ['b', 'c']]), descending }, { field: ['b', 'c'] }];
      const query = {
        collection: ['things'],
        where: roll(3) === 0 ? [] : [{ field, is, value }, ...(roll(4) === 0 ? [end, other] : [])],
        ...(roll(4) === 0 && { limit: 1 + roll(30) }),
        ...(roll(2) === 0 && { orderBy, limit: 1 + roll(30) }),
        ...(roll(4) === 0 && { orderBy, startAfter: [pick(samples)] }),
        ...(roll(8) === 0 && { orderBy, endBefore: [pick(samples)] }),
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

it('reads the first or newest documents of a large collection without reading the rest, and refuses queries without an index', () => {
  const database = new SQLite(':memory:');
  const kinds = { chat: { indexes: [['time'], ['to']], compositeIndexes: ['type -time'] } };
  const store = new DocumentStore(database, kinds, { refuseUnindexed: true });
  for (let time = 1; time <= 3000; time++) {
    store.put(['chat', `m${time}`], time, undefined, { time, type: time % 3, to: 'all' });
  }
  const before = store.worked;
  const first = {
    collection: ['chat'],
    where: [{ field: ['to'], is: '==' as const, value: 'all' }],
    limit: 2,
  };
  expect(store.query(first).map(({ id }) => id)).toEqual(['m1', 'm10']);
  expect(store.worked - before).toBeLessThan(10_000);
  // The older documents are made unreadable, so reading them would log errors.
  const logged = vi.spyOn(console, 'error');
  database.exec("UPDATE documents SET data = 'broken' WHERE version < 2900");
  const newest = {
    collection: ['chat'],
    where: [
      { field: ['type'], is: 'in' as const, value: [0, 1] },
      { field: ['time'], is: '>' as const, value: 5 },
    ],
    orderBy: [{ field: ['time'], descending: true }],
    limit: 4,
  };
  expect(store.query(newest).map(({ id }) => id)).toEqual(['m3000', 'm2998', 'm2997', 'm2995']);
  const newestOfType = { ...newest, where: [{ field: ['type'], is: '==' as const, value: 2 }], limit: 2 };
  expect(store.query(newestOfType).map(({ id }) => id)).toEqual(['m2999', 'm2996']);
  expect(logged).not.toHaveBeenCalled();
  logged.mockRestore();
  const byType = { collection: ['chat'], where: [{ field: ['type'], is: '==' as const, value: 1 }] };
  expect(() => store.query(byType)).toThrow('Add "type" to "indexes" of "chat"');
  const oldest = { ...newest, orderBy: [{ field: ['time'] }] };
  expect(() => store.query(oldest)).toThrow('Add "type time" to "compositeIndexes" of "chat"');
});

it('chooses an index quickly, however many conditions and items a query has', () => {
  const count = vi.fn((_index: string, _key: string, most: number) => most);
  const ids = Array.from({ length: 3000 }, (_, at) => `player${at % 300}`);
  const where = Array.from({ length: 10 }, () => ({ field: ['players'], is: '==' as const, value: ids }));
  const plan = planQuery({ collection: ['games'], where }, { indexes: [['players']] }, count);
  expect(plan).toMatchObject({ index: 'players' });
  expect(count.mock.calls.length).toBeLessThan(10);
});

it("returns a player's documents in parts that are small enough to read at once", () => {
  const store = new DocumentStore(new SQLite(':memory:'), {
    things: { owner: 'id' },
    'things/parts': { owner: 'root' },
  });
  const text = 'x'.repeat(1_000_000);
  for (let at = 0; at < 9; at++) store.put(['things', 'ada', 'parts', `${at}`], at, undefined, { text });
  const found: string[] = [];
  for (let after: readonly string[] | undefined; ; ) {
    const part = store.ownedBy('ada', 9, after);
    if (part.length === 0) break;
    expect(part.length).toBeLessThan(6);
    found.push(...part.map(({ id }) => id));
    after = part.at(-1)!.path;
  }
  expect(found.join('')).toBe('012345678');
});
