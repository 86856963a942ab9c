import { expect, test } from 'vitest';
import { isVersionBelow, parseVersion } from './version';

test.each([
  ['1.4.0', '1.4.0', false],
  ['1.4.0', '1.4.1', true],
  ['1.10.0', '1.9.9', false],
  ['2.0.0-beta', '2.0.0', true],
  ['2.0.0-beta.2', '2.0.0-beta.10', true],
  ['1.4', '1.4.0', false],
])('%s below %s: %s', (installed, minimum, below) => {
  expect(isVersionBelow(installed, minimum)).toBe(below);
});

test('refuses texts that aren’t versions', () => {
  for (const text of ['', 'abc', '1.x']) expect(() => parseVersion(text)).toThrow();
});
