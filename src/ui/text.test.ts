import { expect, test } from 'vitest';
import { compactNumber, ellipsize, formatDurationShort, groupDigits, isBlank, pluralize } from './text';

test.each([
  ['ninechars', 'ninechars'],
  ['ten chars!', 'ten char...'],
  ['seven c🚀 away', 'seven c...'],
  ['Sophia 𝓡𝓸𝓼𝓮', 'Sophia ...'],
])('%s is cut to %s', (text, cut) => {
  expect(ellipsize(text, 8)).toBe(cut);
});

test('a text is blank if it has spaces and invisible characters alone', () => {
  const texts = ['', ' \n', '\u200b\u200d', '\u3164 \u2800', '.', '❤️', ' ش '];
  expect(texts.map(isBlank)).toEqual([true, true, true, true, false, false, false]);
});

test('plurals and short numbers', () => {
  expect([pluralize('bus', 2), pluralize('coin', 0), pluralize('coin', 1)]).toEqual([
    'buses',
    'coins',
    'coin',
  ]);
  const numbers = [0, 999, 1234, 45_600, 999_499, 999_500, 1_000_000];
  expect(numbers.map(compactNumber)).toEqual(['0', '999', '1.23K', '45.6K', '999K', '1M', '1M']);
  expect([300, 1234, 1_234_567].map(groupDigits)).toEqual(['300', '1,234', '1,234,567']);
});

test.each([
  [0, '0 seconds'],
  [59, '59 seconds'],
  [60, '1 min'],
  [90 * 60, '1 hr'],
  [47 * 3600, '1 day'],
  [48 * 3600, '2 days'],
])('%s seconds are %s', (seconds, text) => {
  expect(formatDurationShort(seconds * 1000)).toBe(text);
});
