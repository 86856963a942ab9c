import { expect, it, vi } from 'vitest';
import type { WebSocket } from 'ws';
import { increment, type StoredMap } from '../src/backend/Documents';
import { memoryStorage } from '../src/backend/storage';
import { ClientConnection } from './ClientConnection';
import { Services } from './Services';
import { answer, arrive, close, open, openWiredPhone, type Wire } from './testing/wires';

function dice(state: number) {
  return (sides: number) => {
    state = (state * 48_271) % 2_147_483_647;
    return state % sides;
  };
}
const settle = () => vi.advanceTimersByTimeAsync(0);

it('stores a write once and reports its true outcome, wherever connections break and whatever arrives late', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const roll = dice(7);
  let isAllowed = true;
  const things = { read: () => true, write: () => isAllowed };
  const services = new Services({ rules: { things }, kinds: { things: {} }, topics: [] });
  const session = 's'.repeat(40);
  const told = { done: 0, failed: 0, nothing: 0 };

  for (let order = 0; order < 1500; order++) {
    const path = ['things', `t${order}`];
    const count = () => Number(services.store.get(path)?.data.count);
    isAllowed = true;
    services.commits.run((documents) => documents.set(path, { count: 0 }));
    const wires: Wire[] = [];
    const storage = memoryStorage();
    /** Opens the game, or another tab of it. */
    const start = () => openWiredPhone(services, session, { storage, wires });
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

it('shows own writes at once, and those of others completely or not at all, wherever connections break', async () => {
  vi.useFakeTimers();
  const roll = dice(7);
  const things = { read: () => true, write: () => true };
  const services = new Services({ rules: { things }, kinds: { things: {} }, topics: [] });
  for (let order = 0; order < 60; order++) {
    const paths = ['one', 'other'].map((id) => ['things', `${id}${order}`]);
    services.commits.run((documents) => {
      for (const path of paths) documents.set(path, { ada: 0, bob: 0 });
    });
    const phones = ['ada', 'bob'].map((name) => {
      const shown: StoredMap[] = [];
      const phone = openWiredPhone(services, name.repeat(20));
      for (const [at, path] of paths.entries()) {
        phone.documents.watchDocument(path, ({ data = {} }) => {
          shown[at] = data;
        });
      }
      return { ...phone, name, shown, writes: 0 };
    });
    const catchUp = async () => {
      for (const { wire } of phones) {
        open(wire());
        while (wire().up.length + wire().down.length > 0) {
          arrive(wire());
          answer(wire());
        }
      }
      await vi.advanceTimersByTimeAsync(3000);
    };
    await catchUp();

    type Phone = (typeof phones)[number];
    const steps: Array<(phone: Phone) => unknown> = [
      ...Array(4).fill(({ wire }: Phone) => arrive(wire())),
      ...Array(4).fill(({ wire }: Phone) => answer(wire())),
      ({ wire }) => open(wire()),
      ({ wire }) => close(wire()),
      () => vi.advanceTimersByTimeAsync(200),
      (phone) => {
        const batch = phone.documents.batch();
        for (const path of paths) batch.update(path, [[[phone.name], increment(1)]]);
        void batch.commit();
        phone.writes += 1;
      },
    ];
    for (let step = 0; step < 200; step++) {
      await steps[roll(steps.length)]!(phones[roll(2)]!);
      await settle();
      for (const { shown, name, writes } of phones) {
        const whole = { ...shown[0], [name]: writes };
        expect(shown, `order ${order}, step ${step}`).toEqual([whole, whole]);
      }
    }
    for (let round = 0; round < 3; round++) await catchUp();
    const all = Object.fromEntries(phones.map(({ name, writes }) => [name, writes]));
    for (const { shown, line } of phones) {
      expect(shown).toEqual([all, all]);
      line.close();
    }
  }
  services.close();
  vi.useRealTimers();
});

it('gets a long update through, however soon each connection breaks, and shows it only when it is complete', async () => {
  vi.useFakeTimers();
  const things = { read: () => true, write: () => true };
  const services = new Services({ rules: { things }, kinds: { things: {} }, topics: [] });
  services.commits.run((documents) => {
    for (let at = 0; at < 50; at++) documents.set(['things', `${at}`], { text: 'x'.repeat(5000) });
  });
  const { documents, line, wire } = openWiredPhone(services, 'ada'.repeat(20));
  const shown: number[] = [];
  documents.watchQuery({ collection: ['things'] }, (found) => shown.push(found.length));
  for (let connection = 0; connection < 5; connection++) {
    open(wire());
    while (wire().up.length > 0) arrive(wire());
    let length = 0;
    while (wire().down.length > 0 && length + wire().down[0]!.length < 75_000) {
      length += wire().down[0]!.length;
      answer(wire());
    }
    close(wire());
    await vi.advanceTimersByTimeAsync(3000);
  }
  expect(shown).toEqual([50]);
  line.close();
  services.close();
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
