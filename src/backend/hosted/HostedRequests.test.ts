import { FirebaseError } from 'firebase/app';
import { type Firestore, onSnapshot } from 'firebase/firestore';
import { of } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { delayMilliseconds } from '../../state/waits';
import type { AccountUser } from '../Backend';
import type { Transaction } from '../Documents';
import type { HostedResponse, ServerMessage } from '../shared/protocol';
import { memoryStorage } from '../storage';
import { HostedReads } from './HostedReads';
import { HostedRequests } from './HostedRequests';
import { openHostedConnection } from './openHostedConnection';
import { ServerMessageBatch } from './ServerMessageBatch';

vi.mock('firebase/firestore', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  doc: (_: Firestore, path: string) => path,
  onSnapshot: vi.fn(() => () => {}),
  runTransaction: (_: Firestore, run: (transaction: object) => unknown) => run({ get: lookUp }),
}));
const lookUp = vi.fn(async (_path: string) => ({ data: () => ({ '#': 2 }) }));

test("a phone that isn't accepted gets an error after a while, an offline one waits", async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  let trouble: string | undefined;
  const send = async (texts: readonly string[]) => {
    if (trouble) throw new FirebaseError(trouble, 'No');
    return texts;
  };
  const addAnswer = vi.fn<(answer: HostedResponse) => void>();
  const batch = { addAnswer } as Partial<ServerMessageBatch> as ServerMessageBatch;
  const requests = new HostedRequests(
    {} as Firestore,
    () => 'ada',
    send,
    batch,
    (id) => id === 'left',
    () => undefined,
  );
  /** Sends a request several times and returns the responses. */
  const ask = async (times: number, id = 'one') => {
    addAnswer.mockClear();
    for (let time = 1; time <= times; time++) {
      requests.add(id, JSON.stringify({ id }));
      await vi.waitFor(() => expect(addAnswer).toHaveBeenCalledTimes(time), { interval: 1 });
      await delayMilliseconds(5);
    }
    return addAnswer.mock.calls.map(([{ error }]) => error?.code);
  };
  const stranger = 'functions/unauthenticated';
  trouble = 'functions/unavailable';
  expect(new Set(await ask(40))).toEqual(new Set(['unavailable']));
  trouble = stranger;
  expect(new Set(await ask(29))).toEqual(new Set(['unavailable']));
  expect(await ask(2)).toEqual(['unauthenticated', 'unauthenticated']);
  // Requests of an earlier run would be lost if they failed for good.
  expect(await ask(1, 'left')).toEqual(['unavailable']);
  trouble = undefined;
  expect(await ask(1)).toEqual([undefined]);
  trouble = stranger;
  expect(await ask(1)).toEqual(['unavailable']);
  warn.mockRestore();
});

test('a write, its receipt and what all watches show of it arrive together, but no later request waits for its response', async () => {
  vi.useFakeTimers();
  const pass = vi.fn<(message: ServerMessage) => void>();
  const batch = new ServerMessageBatch(pass);
  const store = {} as Firestore;
  const reads = new HostedReads(
    store,
    () => 'ada',
    batch,
    () => undefined,
  );
  const send = vi.fn(() => new Promise<string[]>(() => {}));
  const requests = new HostedRequests(
    store,
    () => 'ada',
    send,
    batch,
    () => false,
    (documents) => reads.whenOpen(documents),
  );
  type Hear = (snapshot: object) => void;
  reads.watchDocument(1, ['notes', 'one']);
  const hearNote = vi.mocked(onSnapshot).mock.lastCall![2] as unknown as Hear;
  requests.add('write', '{}', [{ path: ['notes', 'one'] }]);
  const hearReceipt = vi.mocked(onSnapshot).mock.lastCall![1] as unknown as Hear;
  const note = { exists: () => true, data: () => ({ '#': 1 }), ref: { path: 'notes/one' } };
  // May have the write already, or lack it: this is what the phone's cache has.
  hearNote({ ...note, metadata: { fromCache: true } });
  await vi.advanceTimersByTimeAsync(5);
  hearReceipt({ data: () => ({ answer: 'null' }) });
  await vi.advanceTimersByTimeAsync(5);
  expect(pass).not.toHaveBeenCalled();
  requests.add('next', '{}');
  hearNote({ ...note, metadata: { fromCache: false } });
  await vi.advanceTimersByTimeAsync(5);
  expect(pass.mock.calls).toMatchObject([
    [{ id: 'write', result: null, isPart: true }],
    [
      {
        changes: {
          documents: [
            ['notes/one', 1, {}],
            ['notes/one', 1, {}],
          ],
        },
      },
    ],
  ]);
  // The response itself never comes.
  await vi.advanceTimersByTimeAsync(3000);
  expect(send).toHaveBeenCalledTimes(2);
  vi.useRealTimers();
});

test('drawings that have waited for a connection are sent in batches that a slow one can carry', async () => {
  const send = vi.fn(async (texts: readonly string[]) => texts);
  const requests = new HostedRequests(
    {} as Firestore,
    () => 'ada',
    send,
    { addAnswer: () => {} } as Partial<ServerMessageBatch> as ServerMessageBatch,
    () => false,
    () => undefined,
  );
  for (const id of ['a', 'b', 'c', 'd']) {
    requests.add(id, JSON.stringify({ id, drawing: '.'.repeat(200_000) }));
  }
  await vi.waitFor(() => expect(send.mock.calls.map(([texts]) => texts.length)).toEqual([1, 2, 1]));
});

test('a read waits for a long document as long as the project can be reached', async () => {
  vi.useFakeTimers();
  let isReachable = true;
  lookUp.mockImplementation(async (path) => {
    await delayMilliseconds(path.startsWith('drawings') ? 30_000 : isReachable ? 500 : 100_000);
    return { data: () => ({ '#': 2 }) };
  });
  const user = { uid: 'ada' } as AccountUser;
  const { documents, close } = openHostedConnection({
    accounts: { currentUser: user, users: of(user) },
    storage: memoryStorage(),
    store: {} as Firestore,
    send: async () => [],
  });
  const read = () =>
    documents.get(['drawings', 'long']).then(
      ({ exists }) => exists,
      ({ code }) => code,
    );
  const found = read();
  await vi.advanceTimersByTimeAsync(31_000);
  expect(await found).toBe(true);
  isReachable = false;
  await vi.advanceTimersByTimeAsync(10_000);
  const missed = read();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await missed).toBe('unavailable');
  close();
  lookUp.mockReset();
  vi.useRealTimers();
});

test('moves and the reads that depend on it wait behind the phone’s own long upload', async () => {
  vi.useFakeTimers();
  const user = { uid: 'ada' } as AccountUser;
  const { documents, close } = openHostedConnection({
    accounts: { currentUser: user, users: of(user) },
    storage: memoryStorage(),
    store: {} as Firestore,
    send: async (texts) => {
      await delayMilliseconds(texts.join('').length / 10);
      const error = { code: 'deadline-exceeded', message: 'The request was taken back' };
      const requests = texts.map((text) => JSON.parse(text));
      return requests.map(({ id, op }) => JSON.stringify(op === 'strike' ? { id, error } : { id }));
    },
  });
  await vi.advanceTimersByTimeAsync(1000);
  void documents.set(['drawings', 'long'], { strokes: '.'.repeat(300_000) });
  await vi.advanceTimersByTimeAsync(100);
  const claim = async (transaction: Transaction) => void transaction.set(['canvases', 'free'], {});
  const moved = documents.transaction(claim, { timeout: 10_000 });
  const outcomes = Promise.allSettled([moved, documents.get(['drawings', 'long'])]);
  await vi.advanceTimersByTimeAsync(35_000);
  expect((await outcomes).map(({ status }) => status)).toEqual(['fulfilled', 'fulfilled']);
  close();
  vi.useRealTimers();
});

test('a player who writes again and again on a slow network still gets news', async () => {
  vi.useFakeTimers();
  const pass = vi.fn<(message: ServerMessage) => void>();
  const batch = new ServerMessageBatch(pass);
  for (let write = 0; write < 10; write++) {
    setTimeout(batch.hold(), 1000);
    if (write === 0) batch.addResult(1, ['news']);
    await vi.advanceTimersByTimeAsync(300);
  }
  expect(pass).toHaveBeenCalledOnce();
  vi.useRealTimers();
});

test('a document that is read reaches a watch only if that misses it, and not while a write to it is pending', async () => {
  vi.useFakeTimers();
  const addDocument = vi.fn();
  const batch = { addDocument } as Partial<ServerMessageBatch> as ServerMessageBatch;
  let pending: Promise<void> | undefined;
  const reads = new HostedReads(
    {} as Firestore,
    () => 'ada',
    batch,
    () => pending,
  );
  const path = ['notes', 'one'];
  reads.watchDocument(1, path);
  const hearNote = vi.mocked(onSnapshot).mock.lastCall![2] as unknown as (snapshot: object) => void;
  const found = reads.get(path);
  // The write would count twice.
  pending = Promise.resolve();
  expect(await found).toEqual({ version: 2, data: {} });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(addDocument).not.toHaveBeenCalled();

  pending = undefined;
  await reads.get(path);
  // Other documents may have changed together with this one, and are still on their way.
  expect(addDocument).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(addDocument.mock.calls).toEqual([[['notes/one', 2, {}]]]);

  await reads.get(path);
  hearNote({ exists: () => true, data: () => ({ '#': 3 }), ref: { path: 'notes/one' }, metadata: {} });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(addDocument.mock.calls.slice(1)).toEqual([[['notes/one', 3, {}]]]);
  vi.useRealTimers();
});
