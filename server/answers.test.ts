import { expect, it, vi } from 'vitest';
import type { WebSocket } from 'ws';
import { Outbox } from '../src/backend/connection/Outbox';
import { ServerConnection, type Socket } from '../src/backend/connection/ServerConnection';
import { ServerDocuments } from '../src/backend/connection/ServerDocuments';
import { increment } from '../src/backend/Documents';
import { memoryStorage } from '../src/backend/storage';
import { ClientConnection } from './ClientConnection';
import { Services } from './Services';

/** A connection between phone and backend. Its messages may still arrive after the phone has given it up. */
interface Wire {
  readonly socket: Socket;
  readonly backend: ClientConnection;
  readonly up: string[];
  readonly down: string[];
  phase: 'new' | 'open' | 'closed';
}

it('stores a write once and reports its true outcome, wherever connections break and whatever arrives late', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  let state = 7;
  const roll = (sides: number) => {
    state = (state * 48_271) % 2_147_483_647;
    return state % sides;
  };
  let isAllowed = true;
  const things = { read: () => true, write: () => isAllowed };
  const services = new Services({ rules: { things }, kinds: { things: {} }, topics: [] });
  const session = 's'.repeat(40);
  const playerId = services.accounts.signInAsGuest(session).uid;
  const told = { done: 0, failed: 0, nothing: 0 };

  for (let order = 0; order < 1500; order++) {
    const path = ['things', `t${order}`];
    const count = () => Number(services.store.get(path)?.data.count);
    isAllowed = true;
    services.commits.run((documents) => documents.set(path, { count: 0 }));
    const wires: Wire[] = [];
    const storage = memoryStorage();
    /** Opens the game, or another tab of it. */
    const start = () => {
      const outbox = new Outbox(storage);
      let last: Wire;
      const openSocket = () => {
        const [up, down]: string[][] = [[], []];
        const socket = { send: (text: string) => up!.push(text), close: () => {} } as unknown as Socket;
        const end = { OPEN: 1, readyState: 1, bufferedAmount: 0, send: (text: string) => down!.push(text) };
        const backend = new ClientConnection(services, end as unknown as WebSocket);
        last = { socket, backend, up: up!, down: down!, phase: 'new' };
        wires.push(last);
        return socket;
      };
      const events = {
        greeting: () => ({ session, version: 1 }),
        greeted: () => {},
        reopened: () => {},
        message: () => {},
      };
      const connection: ServerConnection = new ServerConnection(
        openSocket,
        { ...events, changed: (news) => documents.take(news), flush: () => documents.tell() },
        outbox,
      );
      const documents = new ServerDocuments(connection, () => playerId);
      documents.resume(outbox.open(playerId));
      connection.open();
      return { line: connection, documents, wire: () => last };
    };
    const pages = [start()];
    const recall = new AbortController();
    let outcome: keyof typeof told = 'nothing';
    let isHere = true;
    const change = pages[0]!.documents.transaction(
      async (transaction) => transaction.update(path, [[['count'], increment(1)]]),
      { signal: recall.signal },
    );
    const tell = (what: typeof outcome) => () => {
      if (isHere) outcome = what;
    };
    change.then(tell('done'), tell('failed'));
    const arrive = ({ up, backend }: Wire) => up.length > 0 && backend.receive(up.shift()!);
    const open = (wire: Wire) => {
      if (wire.phase !== 'new') return;
      wire.phase = 'open';
      wire.socket.onopen?.();
    };
    const close = (wire: Wire) => {
      if (wire.phase === 'closed') return;
      wire.phase = 'closed';
      wire.socket.onclose?.();
    };
    const answer = ({ down, socket }: Wire) => down.length > 0 && socket.onmessage?.({ data: down.shift() });
    const settle = () => vi.advanceTimersByTimeAsync(0);
    await settle();

    const steps: Array<() => unknown> = [
      () => arrive(wires[roll(wires.length)]!),
      () => arrive(wires.at(-1)!),
      () => answer(pages[roll(pages.length)]!.wire()),
      () => answer(wires.at(-1)!),
      () => open(pages[roll(pages.length)]!.wire()),
      () => close(pages[roll(pages.length)]!.wire()),
      () => vi.advanceTimersByTimeAsync(2500),
      () => roll(3) === 0 && recall.abort(),
      () => {
        isAllowed = roll(2) === 0;
      },
      () => pages.length < 2 && roll(8) === 0 && pages.push(start()),
      () => {
        if (pages.length > 1 || roll(8) > 0) return;
        // Closes the game, so that this run can't get the result any more.
        pages.splice(0)[0]!.line.close();
        isHere = false;
        pages.push(start());
      },
    ];
    for (let step = 0; step < 60; step++) {
      await steps[roll(steps.length)]!();
      await settle();
    }

    // The connections work again, and all delayed messages arrive.
    recall.abort();
    const isOut = () => storage.length > 0 || pages.some(({ line }) => !line.connected.value);
    for (let round = 0; round < 40 && isOut(); round++) {
      for (const page of pages) {
        const wire = page.wire();
        open(wire);
        while (wire.up.length + wire.down.length > 0) {
          arrive(wire);
          answer(wire);
          await settle();
        }
      }
      await vi.advanceTimersByTimeAsync(500);
    }
    const seen = count();
    isAllowed = true;
    for (const wire of wires) while (wire.up.length > 0) arrive(wire);
    const now = [outcome, seen, count()];
    const right = { done: [1, 1], failed: [0, 0], nothing: [seen, seen] }[outcome];
    expect(now, `order ${order}`).toEqual([outcome, ...right]);
    expect(count()).toBeLessThan(2);
    // The promise must settle in the end.
    expect(isHere && outcome === 'nothing').toBe(false);
    told[outcome] += 1;
    for (const { line } of pages) line.close();
  }
  expect(Math.min(...Object.values(told))).toBeGreaterThan(200);
  services.close();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

it('changes an account once, and always returns the same response for it', () => {
  let now = 1e12;
  const services = new Services({ topics: [], clock: () => now });
  const answers: string[] = [];
  const end = { OPEN: 1, readyState: 1, bufferedAmount: 0, send: (text: string) => answers.push(text) };
  const phone = new ClientConnection(services, end as unknown as WebSocket);
  const ask = (message: object) => {
    phone.receive(JSON.stringify(message));
    const { result, error } = JSON.parse(answers.at(-1)!);
    return result ?? error.code;
  };
  const credentialOf = (subject: string) => {
    const identity = { provider: 'facebook.com', subject, name: subject, friends: [] } as const;
    return { provider: 'facebook.com', token: services.providerTokens.issue(identity) };
  };
  const { uid } = ask({ id: 'guest', op: 'signInAnonymously', session: 's'.repeat(40) });

  const link = { id: 'link', op: 'linkWithCredential', credential: credentialOf('Ada') };
  const linked = ask(link);
  expect(linked).toMatchObject({ uid, displayName: 'Ada', providerId: 'facebook.com' });
  now += 3_600_000;
  expect([ask(link), ask({ id: 'link', op: 'strike' })]).toEqual([linked, linked]);

  const rename = { id: 'name', op: 'updateDisplayName', name: 'Bob' };
  expect([ask({ id: 'name', op: 'strike' }), ask(rename)]).toEqual(Array(2).fill('deadline-exceeded'));
  expect(services.accounts.copyOf(uid).displayName).toBe('Ada');
  services.close();
});
