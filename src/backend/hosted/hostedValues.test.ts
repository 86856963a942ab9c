import { GeoPoint } from 'firebase/firestore';
import { expect, test, vi } from 'vitest';
import { deleteField, serverTime } from '../Documents';
import { fromHostedMap, toHostedMap } from './hostedValues';

test('a value of an unknown kind hides nothing but itself', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const place = new GeoPoint(1, 2);
  expect(
    fromHostedMap({ name: 'Ann', home: place, trips: [1, place, 2], more: { place } }, 'users/ann'),
  ).toEqual({
    name: 'Ann',
    trips: [1, 2],
    more: {},
  });
  expect(warn.mock.calls[0]?.[0]).toContain('users/ann.home');
  warn.mockRestore();
});

test('a new document holds only what can be stored', () => {
  const written = toHostedMap({ gone: deleteField(), at: serverTime(), list: [[1, [2]]], none: null });
  expect(Object.keys(written)).toEqual(['at', 'list', 'none']);
  expect(fromHostedMap({ list: written.list }, '')).toEqual({ list: [[1, [2]]] });
  expect(() => toHostedMap({ part: { size: Number.NaN } })).toThrow('not finite');
});
