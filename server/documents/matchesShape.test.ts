import { expect, test } from 'vitest';
import { deleteField, type StoredMap, serverTime } from '../../src/backend/Documents';
import { type FieldChanges, fieldChanges, replaceWith } from '../../src/backend/FieldChanges';
import { applyWrite } from '../../src/backend/shared/writes';
import { Timestamp } from '../../src/backend/Timestamp';
import type { StoredOf } from '../../src/records/collections';
import { gameDataToJson, gameShape, newGameData } from '../../src/records/GameData';
import { matchesShape } from './matchesShape';

const now = Timestamp.now();
const game = gameDataToJson(newGameData('ada', 'bo', 'friends')) as StoredMap;
const canvas = { id: 'c', version: 0, canvasState: 'draw', updatedAt: now } as const;
/** Written by an older release, or by a manipulated game before there were these checks. */
const old = { ...game, mood: 'good', players: Array.from({ length: 5000 }, (_, at) => `p${at}`) };

const changed = (stored: StoredMap, changes: FieldChanges<StoredOf<'games_v1'>>) =>
  applyWrite(stored, { kind: 'update', path: [], changes: fieldChanges(changes) }, now)!;
const long = 'x'.repeat(101);

test.each<[what: string, before: StoredMap | undefined, after: StoredMap, fits: boolean]>([
  ['a new game', undefined, game, true],
  ['a time set by the backend', game, changed(game, { updatedAt: serverTime() }), true],
  ['one setting', game, changed(game, { gameSettings: { archiveGameSettings: { ada: true } } }), true],
  ['an optional field, removed', game, changed(game, { currentStreak: deleteField() }), true],
  ['a required field, removed', game, { ...game, turn: undefined as never }, false],
  ['a new game without a required field', undefined, { ...game, turn: undefined as never }, false],
  ['an unknown field', undefined, { ...game, note: 'x' }, false],
  [
    'an unknown field in a nested map',
    game,
    { ...game, gameSettings: { chatMuteSettings: {}, x: 1 } },
    false,
  ],
  ['a long text', game, changed(game, { turn: long }), false],
  ['a long key of an entry', game, changed(game, { canvasData: { [long]: canvas } }), false],
  ['a third canvas', game, changed(game, { canvasData: { eve: canvas } }), false],
  ['a value of the wrong type', game, { ...game, status: 'won' }, false],
  ['a number that is too large to count on', game, changed(game, { currentStreak: 1e16 }), false],
  ['a map in place of a time', game, { ...game, updatedAt: { x: long } }, false],
  ['an old document, changed elsewhere', old, changed(old, { turn: 'bo' }), true],
  ['an old list that is too long, shortened', old, { ...old, players: old.players.slice(1) }, true],
  ['an old list that is too long, extended', old, { ...old, players: [...old.players, 'eve'] }, false],
  ['an unknown field, changed', old, { ...old, mood: 'bad' }, false],
])('%s', (_what, before, after, fits) => {
  expect(matchesShape(gameShape.fields, before, after)).toBe(fits);
});

test('a map changes only the fields that it names, unless it replaces the stored one', () => {
  expect(
    fieldChanges({ a: { b: 1, c: undefined, d: serverTime() }, 'e.f': [2], g: replaceWith({ h: 3 }), i: {} }),
  ).toEqual([
    [['a', 'b'], 1],
    [['a', 'd'], serverTime()],
    [['e.f'], [2]],
    [['g'], { h: 3 }],
  ]);
});
