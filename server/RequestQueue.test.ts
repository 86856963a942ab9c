import { setImmediate } from 'node:timers/promises';
import { expect, onTestFinished, test, vi } from 'vitest';
import { networkOf } from './networkOf';
import { RequestQueue } from './RequestQueue';
import { UnfinishedMessages } from './UnfinishedMessages';

test.each([
  ['a player with many connections', (at: number) => ['greedy', `network ${at}`]],
  ['a network with many players', (at: number) => [`guest ${at}`, 'greedy']],
])('%s waits like one with a single connection', async (_who, payersOf) => {
  vi.useFakeTimers({ toFake: ['performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const queue = new RequestQueue(new UnfinishedMessages());
  const order: string[] = [];
  const send = (name: string, payers: readonly unknown[]) =>
    queue.add({ payers }, Buffer.from(name), (text) => {
      vi.advanceTimersByTime(20);
      order.push(text);
      return true;
    });
  send('greedy', payersOf(0));
  for (let turn = 0; turn < 3; turn++) await setImmediate();
  for (let at = 1; at < 6; at++) send('greedy', payersOf(at));
  send('player', ['player', 'home']);
  while (order.length < 7) await setImmediate();
  expect(order.indexOf('player')).toBe(1);
});

test('players of a family wait no longer than one who has a network alone', async () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const queue = new RequestQueue(new UnfinishedMessages());
  const order: string[] = [];
  const send = (name: string, network: string, milliseconds: number) =>
    queue.add({ payers: [name, network] }, Buffer.from(name), (text) => {
      vi.advanceTimersByTime(milliseconds);
      return order.push(text) > 0;
    });
  for (const child of ['ann', 'ben', 'cleo', 'dan', 'eve']) send(child, 'family', 20);
  send('alone', 'flat', 30);
  while (order.length < 6) await setImmediate();
  send('alone', 'flat', 1);
  send('ann', 'family', 1);
  while (order.length < 8) await setImmediate();
  expect(order.slice(6)).toEqual(['ann', 'alone']);
});

test('long requests get a part of the time while quick ones are waiting, and all of it when none are', async () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const queue = new RequestQueue(new UnfinishedMessages());
  const order: string[] = [];
  const send = (name: string, milliseconds: number, at: number) =>
    queue.add({ payers: [`${name} ${at}`] }, Buffer.from(name), (text, isQuick) => {
      if (isQuick && milliseconds > 100) return false;
      vi.advanceTimersByTime(milliseconds);
      return order.push(text) > 0;
    });
  for (let at = 0; at < 20; at++) send('long', 400, at);
  for (let at = 0; at < 1000; at++) send('quick', 4, at);
  while (order.length < 1020) await setImmediate();
  const meanwhile = order.slice(0, order.lastIndexOf('quick'));
  expect(meanwhile.filter((name) => name === 'long')).toHaveLength(3);
});

test('a quick request waits for one long one at most, also if the computer was busy during the one before', async () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const queue = new RequestQueue(new UnfinishedMessages());
  const order: string[] = [];
  const send = (name: string, milliseconds: number) =>
    queue.add({ payers: [name] }, Buffer.from(name), (text, isQuick) => {
      if (isQuick && text.startsWith('long')) return false;
      vi.advanceTimersByTime(milliseconds);
      return order.push(text) > 0;
    });
  for (const name of ['long 1', 'long 2', 'long 3']) send(name, 400);
  send('interrupted', 5000);
  send('player', 4);
  while (order.length < 5) await setImmediate();
  expect(order.slice(0, 3)).toEqual(['interrupted', 'long 1', 'player']);
});

test('a request among thousands is chosen without looking at all of them each time', async () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  onTestFinished(() => void vi.useRealTimers());
  const queue = new RequestQueue(new UnfinishedMessages());
  const senders = 2000;
  let [looks, done] = [0, 0];
  for (let at = 0; at < senders; at++) {
    const connection = {
      get payers() {
        looks++;
        return [at, 'network'];
      },
    };
    queue.add(connection, Buffer.from('quick'), () => {
      vi.advanceTimersByTime(0.1);
      return ++done > 0;
    });
  }
  while (done < senders) await setImmediate();
  expect(looks / senders).toBeLessThan(50);
});

test("parts of pages and files wait for players' quick requests", async () => {
  const queue = new RequestQueue(new UnfinishedMessages());
  const order: string[] = [];
  const parts = [1, 2, 3].map((part) => queue.run(['copier'], () => order.push(`part ${part}`)));
  const failed = queue.run(['copier'], () => {
    throw new Error('No such page');
  });
  queue.add({ payers: ['player'] }, Buffer.from('player'), (text) => order.push(text) > 0);
  await expect(failed).rejects.toThrow('No such page');
  await Promise.all(parts);
  expect(order[0]).toBe('player');
});

test('a network is an address, or the half that all newer addresses of one customer share', () => {
  const networkFrom = (remoteAddress: string, ...proxied: string[]) =>
    networkOf({ socket: { remoteAddress }, headers: { 'x-forwarded-for': proxied.join(', ') } });
  const same = ['2001:db8:0:7::1', '2001:db8:0:7:ffff:ffff:ffff:ffff'].map((address) => networkFrom(address));
  expect(new Set(same).size).toBe(1);
  expect(networkFrom('2001:db8:0:8::1')).not.toBe(same[0]);
  expect(networkFrom('::ffff:10.0.0.1')).not.toBe(networkFrom('::ffff:10.0.0.2'));
  // Only a proxy on the same computer is believed, and only what it has added itself.
  expect(networkFrom('::ffff:127.0.0.1', '10.0.0.9', '10.0.0.1')).toBe('10.0.0.1');
  expect(networkFrom('10.0.0.2', '10.0.0.1')).toBe('10.0.0.2');
  expect(networkFrom('::1', 'unknown')).toBe(networkFrom('::1'));
});
