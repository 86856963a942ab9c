import { expect, it, vi } from 'vitest';
import { memoryStorage } from '../storage';
import { Line, type Socket } from './Line';
import { Outbox } from './Outbox';

it('finds out soon after waking, or while an answer is awaited, that the line has died, and opens a new one', () => {
  vi.useFakeTimers();
  const phone = new EventTarget();
  vi.stubGlobal('addEventListener', phone.addEventListener.bind(phone));
  const sockets: Socket[] = [];
  let isDead = false;
  class FakeSocket implements Socket {
    onopen: Socket['onopen'] = null;
    onmessage: Socket['onmessage'] = null;
    onclose: Socket['onclose'] = null;
    onerror: Socket['onerror'] = null;
    constructor() {
      sockets.push(this);
    }
    send(text: string): void {
      if (!isDead) this.onmessage?.({ data: JSON.stringify({ id: JSON.parse(text).id }) });
    }
    close(): void {}
  }
  const nothing = () => {};
  const events = { greeting: () => ({}), greeted: nothing, reopened: nothing, changed: nothing };
  const line = new Line(
    () => new FakeSocket(),
    { ...events, flush: nothing, message: nothing },
    new Outbox(memoryStorage()),
  );
  line.open();
  sockets[0]?.onopen?.();
  phone.dispatchEvent(new Event('visibilitychange'));
  vi.advanceTimersByTime(6000);
  expect([sockets.length, line.connected.value]).toEqual([1, true]);

  isDead = true;
  phone.dispatchEvent(new Event('visibilitychange'));
  vi.advanceTimersByTime(6000);
  expect([sockets.length, line.connected.value]).toEqual([2, false]);

  // It opens, and then nobody answers the greeting.
  sockets[1]?.onopen?.();
  vi.advanceTimersByTime(9000);
  expect(sockets).toHaveLength(3);

  isDead = false;
  sockets[2]?.onopen?.();
  isDead = true;
  line.request('get', {}).catch(nothing);
  vi.advanceTimersByTime(9000);
  expect(sockets).toHaveLength(4);
  line.close();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

it('sends nothing that was taken back while the line was down or dead', () => {
  const sockets: Socket[] = [];
  const sent: string[] = [];
  class SilentSocket implements Socket {
    onopen: Socket['onopen'] = null;
    onmessage: Socket['onmessage'] = null;
    onclose: Socket['onclose'] = null;
    onerror: Socket['onerror'] = null;
    constructor() {
      sockets.push(this);
    }
    send(text: string): void {
      const { op, what } = JSON.parse(text);
      if (op === 'commit') sent.push(what);
    }
    close(): void {}
  }
  vi.useFakeTimers();
  const nothing = () => {};
  const events = { greeting: () => ({}), greeted: nothing, reopened: nothing, changed: nothing };
  const storage = memoryStorage();
  const line = new Line(
    () => new SilentSocket(),
    { ...events, flush: nothing, message: nothing },
    new Outbox(storage),
  );
  const commit = (what: string) => {
    const recall = new AbortController();
    line.request('commit', { what }, { keepFor: 'ada', signal: recall.signal }).catch(nothing);
    return recall;
  };
  line.open();
  commit('before it stands').abort();
  sockets[0]?.onopen?.();
  const dead = commit('on a dead line');
  commit('kept');
  dead.abort();
  sockets[0]?.onclose?.();
  vi.advanceTimersByTime(1000);
  sockets[1]?.onopen?.();
  expect(sent).toEqual(['on a dead line', 'kept', 'kept']);
  expect(storage.length).toBe(1);
  line.close();
  vi.useRealTimers();
});

it('asks again on a new line for what was never answered, though the line lives', () => {
  vi.useFakeTimers();
  const asked: number[] = [];
  const sockets: Socket[] = [];
  class DeafSocket implements Socket {
    onopen: Socket['onopen'] = null;
    onmessage: Socket['onmessage'] = null;
    onclose: Socket['onclose'] = null;
    onerror: Socket['onerror'] = null;
    constructor() {
      sockets.push(this);
    }
    send(text: string): void {
      const { id, op } = JSON.parse(text);
      if (op === 'commit') asked.push(sockets.indexOf(this));
      else this.onmessage?.({ data: JSON.stringify({ id }) });
    }
    close(): void {}
  }
  const nothing = () => {};
  const events = { greeting: () => ({}), greeted: nothing, reopened: nothing, changed: nothing };
  const line = new Line(
    () => new DeafSocket(),
    { ...events, flush: nothing, message: nothing },
    new Outbox(memoryStorage()),
  );
  line.open();
  sockets[0]?.onopen?.();
  line.request('commit', {}).catch(nothing);
  vi.advanceTimersByTime(15_000);
  expect(asked).toEqual([0]);
  vi.advanceTimersByTime(10_000);
  sockets[1]?.onopen?.();
  expect(asked).toEqual([0, 1]);
  line.close();
  vi.useRealTimers();
});
