import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import config from '../../assets/data/inspiration_config.json';
import { isNetworkFailure } from '../backend/BackendError';
import { fetchShippedDrawing } from './drawings/fetchShippedDrawing';
import { fetchGameFile } from './fetchGameFile';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Replaces the server by one that sends a letter every ten seconds, but not more than `letters`. */
function sendSlowly(letters: number): void {
  vi.stubGlobal('fetch', async (_: string, { signal }: { signal: AbortSignal }) => {
    const body = new ReadableStream({
      async start(file) {
        signal.onabort = () => file.error(signal.reason);
        for (let sent = 0; sent < letters; sent += 1) {
          await new Promise((resolve) => setTimeout(resolve, 10_000));
          file.enqueue(new TextEncoder().encode('a'));
        }
        if (letters === 6) file.close();
      },
    });
    return new Response(body);
  });
}

test.each([
  ['goes on while anything arrives', 6, 'aaaaaa'],
  ['is given up when nothing arrives any more', 2, 'AbortError'],
])('a slow download %s', async (_, letters, outcome) => {
  sendSlowly(letters);
  const text = fetchGameFile('/words')
    .then((file) => file.text())
    .catch((error) => error.name);
  await vi.advanceTimersByTimeAsync(100_000);
  expect(await text).toBe(outcome);
});

test('a lost request may fail while the second one is still on its way', async () => {
  const outcomes = [Promise.reject(new TypeError('lost')), Promise.resolve(new Response('words'))];
  vi.stubGlobal('fetch', async () => {
    const outcome = outcomes.shift()!;
    outcome.catch(() => {});
    await new Promise((resolve) => setTimeout(resolve, 6000));
    return outcome;
  });
  const text = fetchGameFile('/words').then((file) => file.text());
  text.catch(() => {});
  await vi.advanceTimersByTimeAsync(12_000);
  expect(await text).toBe('words');
});

test('a view of a sample drawing can tell that it is only out of reach, and tries again', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
  expect(await fetchShippedDrawing(config.drawings[0]!).catch(isNetworkFailure)).toBe(true);
});
