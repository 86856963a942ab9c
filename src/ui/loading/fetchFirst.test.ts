import { expect, test, vi } from 'vitest';
import { fetchFirst } from './fetchFirst';

test('a script is imported only once it has arrived, and is asked for again if it has not', async () => {
  vi.stubGlobal('document', { querySelector: () => null });
  const fetch = vi.fn(async () => new Response());
  vi.stubGlobal('fetch', fetch);
  const load = vi.fn(async () => 'module');
  const open = () => fetchFirst(load, ['page.js']);

  fetch.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  await expect(open()).rejects.toThrow();
  for (const answer of [{ status: 404 }, { headers: { 'content-type': 'text/html' } }]) {
    fetch.mockResolvedValueOnce(new Response('', answer));
    await expect(open()).rejects.toThrow();
  }
  expect(load).not.toHaveBeenCalled();

  expect(await open()).toBe('module');
  expect(await open()).toBe('module');
  expect(fetch).toHaveBeenCalledTimes(4);
});

test('a style sheet that didn’t arrive, or a login page in its place, is asked for again', async () => {
  // What Chrome makes of them: one that can't be read, and an empty one.
  const sheet = { cssRules: [] as string[] };
  const refused = {
    get cssRules() {
      throw new DOMException('Cannot access rules', 'SecurityError');
    },
  };
  const sheets = [refused, sheet, sheet];
  const remove = vi.fn();
  vi.stubGlobal('document', {
    querySelector: () => null,
    createElement: () => ({ sheet: sheets.shift(), remove }),
    head: { append: (link: HTMLLinkElement) => link.onload?.(new Event('load')) },
  });
  const open = () => fetchFirst(async () => 'module', ['page.css']);
  await expect(open()).rejects.toThrow();
  await expect(open()).rejects.toThrow();
  expect(remove).toHaveBeenCalledTimes(2);
  sheet.cssRules.push('a {}');
  expect(await open()).toBe('module');
});
