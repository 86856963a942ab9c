import { expect, it, vi } from 'vitest';
import { increment, type StoredValue } from '../Documents';
import type { RequestOptions } from './PendingRequests';
import type { ServerConnection } from './ServerConnection';
import { ServerDocuments } from './ServerDocuments';

it('retries a watch that was lost or has failed, and reports errors that persist', async () => {
  vi.useFakeTimers();
  let server: 'deaf' | 'well' | 'out of order' | 'in trouble' = 'deaf';
  let asked = 0;
  const answer = () => {
    asked += 1;
    if (server === 'well') documents.take({ documents: [], queries: [[1, { all: [] }]] });
    if (server === 'out of order' || server === 'in trouble') {
      const code = server === 'out of order' ? 'unavailable' : asked % 2 ? 'internal' : 'resource-exhausted';
      documents.take({ documents: [], queries: [], refused: [[1, { code, message: '' }]] });
    }
    documents.tell();
  };
  const line = { tell: () => queueMicrotask(answer), request: async () => null };
  const documents: ServerDocuments = new ServerDocuments(line as unknown as ServerConnection, () => 'ada');
  const found = vi.fn();
  const refused = vi.fn();
  documents.watchQuery({ collection: ['things'] }, found, refused);
  await vi.advanceTimersByTimeAsync(4000);
  server = 'well';
  await vi.advanceTimersByTimeAsync(300_000);
  expect(found).toHaveBeenCalledWith([]);
  expect(asked).toBe(2);

  // What was found stays as long as that takes.
  server = 'out of order';
  documents.reopen();
  await vi.advanceTimersByTimeAsync(300_000);
  expect(refused).not.toHaveBeenCalled();
  server = 'well';
  await vi.advanceTimersByTimeAsync(200_000);

  server = 'in trouble';
  asked = 2;
  documents.reopen();
  await vi.advanceTimersByTimeAsync(6000);
  expect(refused).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(refused).toHaveBeenCalledTimes(1);
  expect(asked).toBe(6);
  vi.useRealTimers();
});

it('still retries lost watches when another player has signed in', async () => {
  vi.useFakeTimers();
  const request = vi.fn(async () => null).mockRejectedValueOnce('Somebody else is signed in');
  const tell = vi.fn();
  const documents = new ServerDocuments({ request, tell } as unknown as ServerConnection, () => 'ada');
  const watch = () => documents.watchDocument(['things', 'purse'], () => {});
  watch();
  await vi.advanceTimersByTimeAsync(6000);
  watch();
  expect(tell).toHaveBeenCalledTimes(2);
  await vi.advanceTimersByTimeAsync(6000);
  expect(tell).toHaveBeenCalledTimes(4);
  vi.useRealTimers();
});

it('also retries a watch that fails while others are asked about', async () => {
  vi.useFakeTimers();
  const opened: unknown[] = [];
  let answer = () => {};
  const line = {
    tell: (_op: string, { watch }: { watch: number }) => opened.push(watch),
    request: () =>
      new Promise<void>((resolve) => {
        answer = resolve;
      }),
  };
  const documents = new ServerDocuments(line as unknown as ServerConnection, () => 'ada');
  documents.watchDocument(['things', 'slow'], () => {});
  await vi.advanceTimersByTimeAsync(5000);
  documents.watchDocument(['things', 'failing'], () => {});
  const refused = [[2, { code: 'unavailable', message: '' }]] as const;
  documents.take({ documents: [['things/slow', 1, {}]], queries: [], refused });
  answer();
  await vi.advanceTimersByTimeAsync(5000);
  answer();
  await vi.advanceTimersByTimeAsync(0);
  expect(opened).toEqual([1, 2, 2]);
  vi.useRealTimers();
});

it('shows a write at once and until its effect has arrived, also while the phone catches up after a reconnect', async () => {
  let settled: RequestOptions['settled'];
  const line = {
    isCurrent: false,
    tell: () => {},
    request: (_op: string, _writes: object, options: RequestOptions) => {
      settled = options.settled;
      return new Promise(() => {});
    },
  };
  const documents = new ServerDocuments(line as unknown as ServerConnection, () => 'ada');
  const shown: Array<StoredValue | undefined> = [];
  documents.watchDocument(['things', 'purse'], ({ data }) => shown.push(data?.coins));
  const arrive = (coins: number) => {
    documents.take({ documents: [['things/purse', coins, { coins }]], queries: [] });
    documents.tell();
  };
  arrive(1);
  void documents.update(['things', 'purse'], { coins: increment(1) });
  await Promise.resolve();
  expect(shown).toEqual([1, 2]);
  settled?.(true);
  documents.tell();
  arrive(2);
  line.isCurrent = true;
  documents.tell();
  expect(shown).toEqual([1, 2]);
});

it('stores a transaction only for the player who began it', async () => {
  let player = 'ada';
  const request = vi.fn(async (..._request: unknown[]) => ({ version: 0, data: null }));
  const documents = new ServerDocuments({ request } as unknown as ServerConnection, () => player);
  await documents.transaction(async (transaction) => {
    await transaction.get(['things', 'purse']);
    player = 'bo';
    transaction.set(['things', 'purse'], {});
  });
  const [, commit, options] = request.mock.calls.at(-1)!;
  expect([commit, options]).toMatchObject([{ player: 'ada' }, { persistFor: 'ada' }]);
});
