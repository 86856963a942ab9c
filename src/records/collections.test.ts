import { expect, test } from 'vitest';
import { arrayUnion, deleteField, increment, serverTime } from '../backend/Documents';
import type { FieldChanges } from '../backend/FieldChanges';
import type { FieldPath, NewDocument } from '../backend/FieldPath';
import { Timestamp } from '../backend/Timestamp';
import type { StoredOf } from './collections';
import { nullable, storedAs, text, withDefault } from './shape';
import { where } from './where';

type Game = FieldChanges<StoredOf<'games_v1'>>;
type Drawing = FieldPath<StoredOf<'drawings_v3'>>;

/** Checked by the compiler: if a name or value lost its type, an expected error would be missing. */
test('names and values come from the tables', () => {
  const right = [
    { turn: 'bo', currentStreak: increment(1), players: arrayUnion('bo') } satisfies Game,
    { canvasData: { bo: { canvasState: 'guess', drawingKey: deleteField() } } } satisfies Game,
    { updatedAt: serverTime() } satisfies Game,
    ['meta', 'ct'] satisfies Drawing,
    where('drawings_v3', 'meta.ct', '<', Timestamp.now()),
  ];
  const wrong = [
    // @ts-expect-error the record's name, not the stored one
    { streak: 1 } satisfies Game,
    // @ts-expect-error a misspelt name further down
    { canvasData: { bo: { canvasSate: 'guess' } } } satisfies Game,
    // @ts-expect-error no such state
    { status: 'won' } satisfies Game,
    // @ts-expect-error a game can't do without it
    { turn: deleteField() } satisfies Game,
    // @ts-expect-error texts don't count
    { turn: increment(1) } satisfies Game,
    // @ts-expect-error players have names
    { players: arrayUnion(1) } satisfies Game,
    // @ts-expect-error a misspelt name again
    ['meta', 'tc'] satisfies Drawing,
    // @ts-expect-error a new document with a misspelt name
    { meta: {}, pidd: 'bo' } satisfies NewDocument<StoredOf<'drawings_v3'>>,
    // @ts-expect-error times are no numbers
    where('drawings_v3', 'meta.ct', '<', Date.now()),
    // @ts-expect-error the stored name would be lost
    nullable(storedAs('gid', text)),
    // @ts-expect-error here as well
    withDefault(storedAs('gid', text), ''),
  ];
  expect([right.length, wrong.length]).toEqual([5, 11]);
});
