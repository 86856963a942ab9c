import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { basePath } from '../src/backend/shared/protocol';
import { Timestamp } from '../src/backend/Timestamp';
import { collectionPath, documentPath } from '../src/records/documentPath';
import { where } from '../src/records/where';
import { dueIds } from './functions/dueIds';
import type { DueJob } from './functions/Functions';
import { startServer } from './main';
import { adviceFor } from './storageTrouble';
import { expectLog } from './testing/expectLog';
import { startTestServer, type TestServer } from './testing/testServer';

const releases: Array<() => unknown> = [];
afterEach(async () => {
  for (const release of releases.splice(0).reverse()) await release();
});

async function serve(options: Parameters<typeof startTestServer>[0] = {}): Promise<TestServer> {
  const things = { read: () => true, write: () => true };
  const server = await startTestServer({ rules: { things }, ...options });
  releases.push(server.close);
  return server;
}

function openSocket(server: TestServer, headers = {}): Promise<WebSocket> {
  const socket = new WebSocket(`${server.url}${basePath}/socket`.replace('http', 'ws'), { headers });
  releases.push(() => socket.terminate());
  return new Promise((resolve, reject) => {
    socket.once('open', () => resolve(socket));
    socket.once('error', reject);
  });
}

async function ask(socket: WebSocket, message: object): Promise<{ error?: { code: string } }> {
  socket.send(JSON.stringify(message));
  return new Promise((resolve) => socket.once('message', (data) => resolve(JSON.parse(data.toString()))));
}

test('a write that fails because of a full disk is stored once there is space again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const server = await serve();
  const phone = await server.connect();
  await phone.accounts.signInAnonymously();
  const { database, store } = server.services;
  const pages = database.pragma('page_count', { simple: true });
  database.pragma(`max_page_count = ${pages}`);
  let answered = 0;
  const write = (id: string, text: string) =>
    phone.documents.set(['things', id], { text }).then(() => {
      answered += 1;
    });
  const writes = Array.from({ length: 20 }, (_, at) => write(`t${at}`, 'x'.repeat(9000)));
  // There would still be room for this one.
  writes.push(write('t19', 'short'));
  // Nor may signing out come first: nobody could store them any more.
  const left = phone.accounts.signOut();
  await vi.waitFor(() => expect(console.error).toHaveBeenCalled());
  expect(answered).toBeLessThan(20);
  database.pragma('max_page_count = 100000');
  await Promise.all([...writes, left]);
  expect(store.query({ collection: ['things'] })).toHaveLength(20);
  expect(store.get(['things', 't19'])?.data).toEqual({ text: 'short' });
  vi.restoreAllMocks();
});

test('of two names that a player chooses while nothing can be stored, the last one stays', async () => {
  const server = await serve();
  const phone = await server.connect();
  const { uid } = await phone.accounts.signInAnonymously();
  const { accounts } = server.services;
  vi.spyOn(accounts, 'rename').mockImplementationOnce(() => {
    throw Object.assign(new Error('Busy'), { code: 'SQLITE_BUSY' });
  });
  expectLog('error', 'The backend failed');
  await Promise.all(['Ann', 'Anna'].map((name) => phone.accounts.updateDisplayName(name)));
  expect(accounts.copyOf(uid).displayName).toBe('Anna');
});

test('once a request that could not be stored has come again, the next write does not wait for it', async () => {
  const server = await serve();
  const socket = await openSocket(server);
  await ask(socket, { id: '1', op: 'signInAnonymously', session: 's'.repeat(40) });
  vi.spyOn(server.services.functions, 'call').mockImplementationOnce(() => {
    throw Object.assign(new Error('Busy'), { code: 'SQLITE_BUSY' });
  });
  expectLog('error', 'The backend failed');
  const search = { id: '2', op: 'call', name: 'searchPlayers', data: { name: 'ada', limit: 5 } };
  expect((await ask(socket, search)).error?.code).toBe('unavailable');
  expect((await ask(socket, search)).error).toBeUndefined();
  const writes = [{ kind: 'set', path: ['things', 'one'], data: {} }];
  expect((await ask(socket, { id: '3', op: 'commit', writes })).error).toBeUndefined();
});

test("items of a job that fail don't hold up the others, and are tried again at its next time", async () => {
  const ended: string[] = [];
  let isBroken = true;
  const due: DueJob['due'] = ({ documents }, failed) =>
    dueIds(
      documents,
      collectionPath('present_goals'),
      where('present_goals', 'dueAt', '<=', documents.now),
      failed,
    );
  const run: DueJob['run'] = ({ documents }, id) => {
    if (isBroken && id.startsWith('broken')) throw new Error('No');
    ended.push(id);
    documents.delete(documentPath('present_goals', id));
  };
  const { services } = await serve({ topics: [{ jobs: [{ name: 'end', everySeconds: 60, due, run }] }] });
  services.commits.run((documents) => {
    for (let at = 0; at < 250; at++) {
      const id = at < 240 ? `broken${at}` : `whole${at}`;
      documents.set(documentPath('present_goals', id), {
        groupId: 'g',
        goalId: id,
        dueAt: new Timestamp(at),
      });
    }
  });
  const catchUp = () => {
    while (services.runJob('end'));
    return ended.length;
  };
  expectLog('error', 'The job end failed');
  expect(catchUp()).toBe(10);
  isBroken = false;
  expect(catchUp()).toBe(250);
});

test('events that are sent again are stored once', async () => {
  const server = await serve();
  const socket = await openSocket(server);
  const event = { at: 1.5, destination: 'analytics', name: 'tap' };
  for (const id of ['a', 'a', 'b']) {
    expect((await ask(socket, { id, op: 'events', events: [event] })).error).toBeUndefined();
  }
  expect(server.services.events.read(10)).toHaveLength(2);
});

test('setting the clock back changes the time, but versions still increase', async () => {
  let back = 0;
  const { commits } = (await serve({ clock: () => Date.now() - back })).services;
  const look = () => commits.run(({ now, version }) => ({ now: now.toMillis(), version }));
  const before = look();
  back = 3_600_000;
  const after = look();
  expect(after.now).toBeLessThan(before.now - back + 60_000);
  expect(after.version).toBeGreaterThan(before.version);
});

test('signing out ends the session on all its connections', async () => {
  const server = await serve();
  const lines = [await openSocket(server), await openSocket(server)];
  const session = 's'.repeat(40);
  for (const line of lines) await ask(line, { id: '1', op: 'signInAnonymously', session });
  const read = { id: '2', op: 'get', path: ['things', 'one'] };
  expect((await ask(lines[1]!, read)).error).toBeUndefined();
  await ask(lines[0]!, { id: '3', op: 'signOut' });
  for (const line of lines) expect((await ask(line, read)).error?.code).toBe('unauthenticated');
  // Sent again when another player has signed in already.
  await ask(lines[0]!, { id: '4', op: 'signInAnonymously', session: 'n'.repeat(40) });
  await ask(lines[0]!, { id: '3', op: 'signOut', session });
  expect((await ask(lines[0]!, read)).error).toBeUndefined();
  const late = [
    { op: 'commit', writes: [] },
    { op: 'call', name: 'searchPlayers', data: { name: 'ada', limit: 5 } },
    { op: 'updateDisplayName', name: 'Ada' },
  ];
  for (const [at, request] of late.entries()) {
    const { error } = await ask(lines[0]!, { ...request, id: `late ${at}`, player: 'former' });
    expect(error?.code, request.op).toBe('unauthenticated');
  }
});

test("pages of other origins can't connect", async () => {
  const server = await serve();
  const { host } = new URL(server.url);
  const cases: Array<[headers: object, allowed: boolean]> = [
    [{}, true],
    [{ origin: `http://${host}` }, true],
    [{ origin: 'capacitor://localhost' }, true],
    [{ origin: 'https://localhost' }, true],
    [{ origin: 'https://example.org', 'x-forwarded-host': 'example.org' }, true],
    [{ origin: 'https://example.org' }, false],
    [{ origin: `http://${host}.example.org` }, false],
    [{ origin: 'null' }, false],
  ];
  for (const [headers, allowed] of cases) {
    const isOpen = await openSocket(server, headers).then(
      () => true,
      () => false,
    );
    expect([headers, isOpen]).toEqual([headers, allowed]);
  }
});

test('the stand-in for providers refuses everybody when it is turned off', async () => {
  const enter = async (server: TestServer) => {
    const body = new URLSearchParams({ name: 'Ann' });
    const address = `${server.url}${basePath}/provider?provider=facebook.com`;
    return (await fetch(address, { method: 'POST', body })).text();
  };
  expect(await enter(await serve())).toMatch(/token: '\w/);
  expect(await enter(await serve({ standIn: false }))).not.toMatch(/token: '\w/);
});

test.each(['', 'no database at all, but some text'])(
  'data that reads "%s" is reported with a way out',
  async (text) => {
    const dataDir = mkdtempSync(join(tmpdir(), 'backend-'));
    releases.push(() => rmSync(dataDir, { recursive: true }));
    writeFileSync(join(dataDir, 'backend.sqlite'), text);
    const trouble = await startServer({ port: 0, dataDir }).catch((error) => error);
    expect(adviceFor(trouble)).toContain('put a backup in their place');
  },
);
