import { expect, test, vi } from 'vitest';
import { reloadGame } from './reloadGame';

test('the game is not loaded again if what was missing has arrived before the answer', async () => {
  const reload = vi.fn();
  vi.stubGlobal('location', { pathname: '/', reload });
  vi.stubGlobal('document', { title: 'The game' });
  vi.stubGlobal('fetch', async () => new Response('<title>The game</title>'));
  expect(await reloadGame(() => false)).toBe(true);
  expect(reload).not.toHaveBeenCalled();
  expect(await reloadGame(() => true)).toBe(true);
  expect(reload).toHaveBeenCalledOnce();
});
