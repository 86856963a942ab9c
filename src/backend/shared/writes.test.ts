import { expect, test } from 'vitest';
import { arrayRemove, arrayUnion, type FieldChange, type StoredMap, type StoredValue } from '../Documents';
import { Timestamp } from '../Timestamp';
import { applyWrite } from './writes';

const update = (before: StoredMap, ...changes: FieldChange[]) =>
  applyWrite(before, { kind: 'update', path: ['things', 'one'], changes }, Timestamp.now());

test('lists compare their items by content', () => {
  const time = new Timestamp(1, 2);
  const list = ['1', 1, null, { a: 1, b: [time] }, [1]];
  const same: StoredValue[] = [1, { b: [new Timestamp(1, 2)], a: 1 }, [1]];
  const other: StoredValue[] = ['[1]', { seconds: 1, nanoseconds: 2 }, time];
  expect(update({ list }, [['list'], arrayUnion(...same, ...other, ...other)])).toEqual({
    list: [...list, ...other],
  });
  expect(update({ list }, [['list'], arrayRemove(...same, ...other)])).toEqual({ list: ['1', null] });
});

test("a large write is applied at once and doesn't change the stored objects", () => {
  const count = 50_000;
  const numbers = Array.from({ length: count }, (_, at) => at);
  const before = { map: { old: 1 }, list: numbers };
  const after = update(before, ...numbers.map((at): FieldChange => [['map', `f${at}`], at]), [
    ['list'],
    arrayUnion(...numbers.map((at) => -at)),
  ]);
  expect(Object.keys(after?.map ?? {})).toHaveLength(count + 1);
  expect(after?.list).toHaveLength(2 * count - 1);
  expect(before).toEqual({ map: { old: 1 }, list: numbers });
});
