import { afterEach, expect, test, vi } from 'vitest';
import { copyText } from './copyText';

afterEach(() => void vi.unstubAllGlobals());

test('copies only after a tap, since the browser would question the player otherwise', async () => {
  const writeText = vi.fn(async () => {});
  const userActivation = { isActive: true };
  vi.stubGlobal('navigator', { clipboard: { writeText }, userActivation });
  await copyText('one');
  userActivation.isActive = false;
  await expect(copyText('two')).rejects.toThrow();
  expect(writeText.mock.calls).toEqual([['one']]);
});
