import { expect, it, vi } from 'vitest';
import { memoryStorage } from '../storage';
import { Outbox } from './Outbox';
import { ServerConnection, type Socket } from './ServerConnection';

type Answer = (socket: Socket, message: { id: string; op: string; what: string }, index: number) => void;
const nothing = () => {};

/** Creates a connection whose sockets handle each message as the test says. */
function openConnection(
  answer: Answer,
  storage = memoryStorage(),
  clockTold = (_time: number, _uncertainty: number) => {},
): { connection: ServerConnection; sockets: Socket[] } {
  const sockets: Socket[] = [];
  const openSocket = () => {
    const socket: Socket = {
      onopen: null,
      onmessage: null,
      onclose: null,
      onerror: null,
      send: (text) => answer(socket, JSON.parse(text), sockets.indexOf(socket)),
      close: nothing,
    };
    sockets.push(socket);
    return socket;
  };
  const events = {
    greeting: () => ({}),
    greeted: nothing,
    reopened: nothing,
    changed: nothing,
    brokenOff: nothing,
  };
  const connection = new ServerConnection(
    openSocket,
    { ...events, clockTold, updated: nothing, message: nothing },
    new Outbox(storage),
  );
  return { connection, sockets };
}
const acknowledge: Answer = (socket, { id }) => socket.onmessage?.({ data: JSON.stringify({ id }) });

it('notices a dead connection after waking up or while a response is pending, and reconnects', () => {
  vi.useFakeTimers();
  const phone = new EventTarget();
  vi.stubGlobal('addEventListener', phone.addEventListener.bind(phone));
  let isDead = false;
  const { connection, sockets } = openConnection((...message) => {
    if (!isDead) acknowledge(...message);
  });
  connection.open();
  sockets[0]?.onopen?.();
  phone.dispatchEvent(new Event('visibilitychange'));
  vi.advanceTimersByTime(6000);
  expect([sockets.length, connection.connected.value]).toEqual([1, true]);

  isDead = true;
  phone.dispatchEvent(new Event('visibilitychange'));
  vi.advanceTimersByTime(6000);
  expect([sockets.length, connection.connected.value]).toEqual([2, false]);

  // The socket opens, but the greeting isn't answered.
  sockets[1]?.onopen?.();
  vi.advanceTimersByTime(9000);
  expect(sockets).toHaveLength(3);

  isDead = false;
  sockets[2]?.onopen?.();
  isDead = true;
  connection.request('get', {}).catch(nothing);
  vi.advanceTimersByTime(9000);
  expect(sockets).toHaveLength(4);
  connection.close();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

it("doesn't take the backend's time for the present one if the phone has slept before reading it", () => {
  vi.useFakeTimers();
  const isWithin: boolean[] = [];
  const told = (time: number, uncertainty: number) =>
    void isWithin.push(Math.abs(Date.now() - time) <= uncertainty);
  const answer: Answer = (socket, { id }) => {
    const time = Date.now();
    vi.setSystemTime(time + 8 * 3_600_000);
    socket.onmessage?.({ data: JSON.stringify({ id, result: { time } }) });
  };
  const { connection, sockets } = openConnection(answer, memoryStorage(), told);
  connection.open();
  sockets[0]?.onopen?.();
  expect(isWithin).toEqual([true]);
  connection.close();
  vi.useRealTimers();
});

it('aborts only unsent requests at once, and asks for the outcome of all others, even weeks later', async () => {
  vi.useFakeTimers();
  const sent: string[] = [];
  const storage = memoryStorage();
  const { connection, sockets } = openConnection((_, { op, what }) => {
    if (op === 'commit' || op === 'strike') sent.push(what ?? op);
  }, storage);
  const outcomes: string[] = [];
  const commit = (what: string) => {
    const recall = new AbortController();
    const answer = connection.request('commit', { what }, { persistFor: 'ada', signal: recall.signal });
    answer.catch(() => outcomes.push(what));
    return recall;
  };
  const reopen = async () => {
    sockets.at(-1)?.onclose?.();
    await vi.advanceTimersByTimeAsync(1000);
    sockets.at(-1)?.onopen?.();
  };
  connection.open();
  commit('before it stands').abort();
  sockets[0]?.onopen?.();
  const dead = commit('on a dead line');
  commit('kept');
  await reopen();
  dead.abort();
  await reopen();
  const onEachLine = ['on a dead line', 'kept'];
  expect(sent.splice(0)).toEqual([...onEachLine, ...onEachLine, 'strike', 'strike', 'kept']);
  expect([outcomes, storage.length]).toEqual([['before it stands'], 2]);
  // The next run asks, too. Whoever else signs in on this phone doesn't send them.
  const saved = (player: string) => new Outbox(storage).open(player).map(({ text }) => JSON.parse(text).op);
  expect(['ada', 'bo'].map(saved)).toEqual([['strike', 'commit'], []]);
  // By now the backend may have forgotten the request.
  vi.setSystemTime(Date.now() + 22 * 24 * 3_600_000);
  await reopen();
  expect(sent).toEqual(['strike', 'strike']);
  connection.close();
  vi.useRealTimers();
});

it('sends a write that was made weeks ago if it could never be sent', () => {
  vi.useFakeTimers();
  const storage = memoryStorage();
  const offline = openConnection(nothing, storage).connection;
  offline.request('commit', { what: 'a greeting' }, { persistFor: 'ada' }).catch(nothing);
  offline.close();
  vi.setSystemTime(Date.now() + 40 * 24 * 3_600_000);
  const sent: string[] = [];
  const { connection, sockets } = openConnection((_, { what }) => void (what && sent.push(what)), storage);
  for (const write of new Outbox(storage).open('ada')) connection.resume(write, {}).catch(nothing);
  connection.open();
  sockets[0]?.onopen?.();
  expect(sent).toEqual(['a greeting']);
  connection.close();
  vi.useRealTimers();
});

it('leaves writes in the order in which they were made when another tab sends the first one', () => {
  vi.useFakeTimers();
  const storage = memoryStorage();
  const tabs = [openConnection(nothing, storage), openConnection(nothing, storage)] as const;
  const [{ connection }, other] = tabs;
  const write = (what: string) =>
    connection.request('commit', { what }, { persistFor: 'ada' }).catch(nothing);
  const saved = () => new Outbox(storage).open('ada');
  write('a greeting');
  for (const found of saved()) other.connection.resume(found, {}).catch(nothing);
  write('an answer');
  vi.advanceTimersByTime(1000);
  other.connection.open();
  other.sockets[0]?.onopen?.();
  expect(saved().map(({ text }) => JSON.parse(text).what)).toEqual(['a greeting', 'an answer']);
  for (const tab of tabs) tab.connection.close();
  vi.useRealTimers();
});

it('reconnects when one request stays unanswered while others are answered', () => {
  vi.useFakeTimers();
  const asked: number[] = [];
  const { connection, sockets } = openConnection((socket, message, index) => {
    if (message.op === 'commit') asked.push(index);
    else acknowledge(socket, message, index);
  });
  connection.open();
  sockets[0]?.onopen?.();
  connection.request('commit', {}).catch(nothing);
  vi.advanceTimersByTime(15_000);
  expect(asked).toEqual([0]);
  vi.advanceTimersByTime(10_000);
  sockets[1]?.onopen?.();
  expect(asked).toEqual([0, 1]);
  connection.close();
  vi.useRealTimers();
});

it('gives up a read in time, also while a new connection stays silent', async () => {
  vi.useFakeTimers();
  const { connection, sockets } = openConnection(nothing);
  connection.open();
  sockets[0]?.onopen?.();
  const failed = vi.fn();
  connection.request('get', {}, { timeout: 1000 }).catch(failed);
  await vi.advanceTimersByTimeAsync(1000);
  expect(failed).toHaveBeenCalledOnce();
  connection.close();
  vi.useRealTimers();
});

it('lets a read wait behind the phone’s own long upload, but not for ever', async () => {
  vi.useFakeTimers();
  let sentUntil = 0;
  let isDead = false;
  const { connection, sockets } = openConnection((socket, message, index) => {
    sentUntil = Math.max(sentUntil, Date.now()) + JSON.stringify(message).length / 10;
    if (!isDead) setTimeout(() => acknowledge(socket, message, index), sentUntil - Date.now());
  });
  const outcomes: string[] = [];
  const readWhileSending = async () => {
    connection.request('commit', { what: 'a drawing'.repeat(30_000) }).catch(nothing);
    const found = connection.request('get', {}, { timeout: 10_000 });
    found.then(
      () => outcomes.push('found'),
      () => outcomes.push('failed'),
    );
    for (let second = 0; second < 70; second++) {
      await vi.advanceTimersByTimeAsync(1000);
      if (!connection.isOpen) sockets.at(-1)?.onopen?.();
    }
  };
  connection.open();
  sockets[0]?.onopen?.();
  await readWhileSending();
  expect([outcomes, sockets.length]).toEqual([['found'], 1]);
  isDead = true;
  await readWhileSending();
  expect(outcomes).toEqual(['found', 'failed']);
  connection.close();
  vi.useRealTimers();
});

it('waits for long responses as long as one after the other arrives', async () => {
  vi.useFakeTimers();
  let sentUntil = 0;
  const { connection, sockets } = openConnection((socket, message, index) => {
    // Everything else has to wait.
    if (message.op !== 'get') return sentUntil ? undefined : acknowledge(socket, message, index);
    const text = JSON.stringify({ id: message.id, result: 'a drawing'.repeat(1000) });
    for (const piece of [...(text.match(/.{1,2300}/g) ?? []), '']) {
      if (piece) sentUntil += 2300;
      setTimeout(() => socket.onmessage?.({ data: `+${piece}` }), sentUntil);
    }
  });
  connection.open();
  sockets[0]?.onopen?.();
  const found = Array.from({ length: 9 }, () => connection.request('get', {}, { timeout: 10_000 }));
  const state = Promise.all(found).then((results) => [results.length, sockets.length]);
  await vi.advanceTimersByTimeAsync(200_000);
  expect(await state).toEqual([9, 1]);
  connection.close();
  vi.useRealTimers();
});

it('lets the server hear from it while one message after the other arrives', () => {
  vi.useFakeTimers();
  const pings: number[] = [];
  const { connection, sockets } = openConnection(
    (_, { op }) => void (op === 'ping' && pings.push(Date.now())),
  );
  connection.open();
  sockets[0]?.onopen?.();
  const data = JSON.stringify({ result: 'a drawing'.repeat(1000) });
  for (let second = 0; second < 60; second += 2) {
    vi.advanceTimersByTime(2000);
    sockets[0]?.onmessage?.({ data });
  }
  const pauses = pings.map((at, index) => at - (pings[index - 1] ?? at));
  expect([Math.max(...pauses) < 10_000, pings.length > 6, sockets.length]).toEqual([true, true, 1]);
  connection.close();
  vi.useRealTimers();
});

it('reports a finished request only together with all updates, even if the connection is lost before they arrive', async () => {
  vi.useFakeTimers();
  let isCutOff = false;
  const { connection, sockets } = openConnection((socket, message, index) => {
    // The ping after a reconnect ends the updates.
    if (!isCutOff || message.op !== 'ping') acknowledge(socket, message, index);
  });
  connection.open();
  sockets[0]?.onopen?.();
  sockets[0]?.onclose?.();
  const done = vi.fn();
  connection.request('commit', {}).then(done);
  const reopen = async () => {
    await vi.advanceTimersByTimeAsync(1000);
    sockets.at(-1)?.onopen?.();
    await vi.advanceTimersByTimeAsync(0);
  };
  isCutOff = true;
  await reopen();
  sockets.at(-1)?.onclose?.();
  await vi.advanceTimersByTimeAsync(0);
  expect(done).not.toHaveBeenCalled();
  isCutOff = false;
  await reopen();
  expect(done).toHaveBeenCalledOnce();
  connection.close();
  vi.useRealTimers();
});

it('counts earlier responses, too, if a read is answered but would have to wait too long for all updates', async () => {
  vi.useFakeTimers();
  let endUpdates = nothing;
  const { connection, sockets } = openConnection((socket, message, index) => {
    if (message.op === 'ping') endUpdates = () => acknowledge(socket, message, index);
    else acknowledge(socket, message, index);
  });
  connection.open();
  sockets[0]?.onopen?.();
  const done: string[] = [];
  connection.request('commit', {}, { persistFor: 'ada' }).then(() => done.push('commit'));
  connection.request('signOut', {}).then(() => done.push('signOut'));
  connection.request('signIn', {}, { timeout: 1000 }).then(() => done.push('signIn'));
  await vi.advanceTimersByTimeAsync(1000);
  expect(done).toEqual(['signOut', 'signIn']);
  endUpdates();
  await vi.advanceTimersByTimeAsync(0);
  expect(done).toEqual(['signOut', 'signIn', 'commit']);
  connection.close();
  vi.useRealTimers();
});
