import { GeoPoint, Timestamp as HostedTime } from 'firebase/firestore';
import { expect, test, vi } from 'vitest';
import { Timestamp } from '../Timestamp';
import { HostedDocumentFormat } from './HostedDocumentFormat';

const form = new HostedDocumentFormat(HostedTime);

test('only the value of an unknown type is left out', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const place = new GeoPoint(1, 2);
  const stored = {
    '#': 7,
    name: 'Ann',
    home: place,
    trips: [1, place, 2],
    more: { place, size: Number.NaN },
  };
  expect(form.read(stored, 'users/ann')).toEqual({
    version: 7,
    data: { name: 'Ann', trips: [1, 2], more: {} },
  });
  expect(warn.mock.calls[0]?.[0]).toContain('users/ann.home');
  warn.mockRestore();
});

test('nested lists and nanoseconds are read back unchanged, and maps that would become lists are refused', () => {
  const document = { version: 3, data: { list: [[1, [2]], { a: [[3]] }], at: new Timestamp(5, 678_000) } };
  const stored = form.write(document);
  expect(stored.list).toEqual([{ '[]': [1, { '[]': [2] }] }, { a: [{ '[]': [3] }] }]);
  expect(form.read(stored, '')).toEqual(document);
  expect(() => form.write({ version: 1, data: { part: { size: Number.NaN } } })).toThrow('not finite');
  expect(() => form.write({ version: 1, data: { part: { '[]': [1] } } })).toThrow('name');
});
