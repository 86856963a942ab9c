import { randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { get, type IncomingMessage } from 'node:http';
import { connect, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setImmediate } from 'node:timers/promises';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import type { Backend } from '../src/backend/Backend';
import { pngOf } from '../src/backend/contract/pngOf';
import {
  basePath,
  documentLimit,
  fileLimit,
  messageLimit,
  rulesVersion,
} from '../src/backend/shared/protocol';
import { newGroupRecord } from '../src/data/groups/createGroup';
import { groupShape } from '../src/records/groups/Group';
import { cutGreediest } from './cutGreediest';
import { topics } from './functions';
import type { Call } from './functions/Functions';
import { type RunningServer, startServer } from './main';
import { expectLog } from './testing/expectLog';
import { startTestServer, type TestServer } from './testing/testServer';

const open = { read: () => true, write: () => true };
let server: TestServer;
let good: Backend;
beforeAll(async () => {
  const readOften = ({ documents }: Call) => {
    for (let count = 0; count < 50; count++) documents.get(path);
  };
  const callables = { readOften };
  server = await startTestServer({
    rules: { things: open, presence: open },
    topics: [...topics, { callables }],
  });
  good = await server.connect();
  await good.accounts.signInAnonymously();
});
afterAll(() => server.close());

interface Answer {
  readonly error?: { readonly code: string };
  readonly result?: { readonly uid?: string };
  readonly changes?: { readonly refused: unknown[] };
}

/** Opens a connection that can send any message, as text or converted to JSON. */
async function openConnection() {
  const socket = new WebSocket(`${server.url}${basePath}/socket`.replace('http', 'ws'));
  socket.setMaxListeners(0);
  await new Promise((resolve) => socket.once('open', resolve));
  return (message: unknown) => {
    socket.send(typeof message === 'string' ? message : JSON.stringify(message));
    return new Promise<Answer>((resolve, reject) => {
      socket.once('message', (data) => resolve(JSON.parse(data.toString())));
      socket.once('close', () => reject(new Error('The line was cut')));
    });
  };
}

const session = 's'.repeat(40);
const path = ['things', 'one'];
const write = (data: unknown, at: unknown = path) => ({
  id: String(Math.random()),
  op: 'commit',
  writes: [{ kind: 'set', path: at, data }],
});
const change = (changes: unknown) => ({
  id: String(Math.random()),
  op: 'commit',
  writes: [{ kind: 'update', path, changes }],
});
const query = (rest: object) => ({ id: 'q', op: 'query', query: { collection: ['things'], ...rest } });
const choices = Array.from({ length: 101 }, (_, index) => index);

test("every message from a client that isn't signed in gets a response", async () => {
  const ask = await openConnection();
  const cases: Array<[message: unknown, code: string]> = [
    ['{', 'invalid-argument'],
    ['null', 'invalid-argument'],
    ['[]', 'invalid-argument'],
    [{ op: 'ping' }, 'invalid-argument'],
    [{ id: '1', op: 'constructor' }, 'invalid-argument'],
    [{ id: '1', op: ['ping'] }, 'invalid-argument'],
    ['{"id":"x","op":"watchDocument","watch":1e999,"path":["a","b"]}', 'invalid-argument'],
    [`{"id":"1","op":"ping","__time__":${'['.repeat(200_000)}${']'.repeat(200_000)}}`, 'invalid-argument'],
    [{ id: '1', op: 'ping', much: Array(50_000).fill([]) }, 'invalid-argument'],
    [{ id: '1', op: 'get', path }, 'unauthenticated'],
    [{ id: '1', op: 'commit', writes: [] }, 'unauthenticated'],
    [{ id: '1', op: 'watchNode', path }, 'unauthenticated'],
    [{ id: '1', op: 'setNode', path: ['presence', 'x'], value: {} }, 'permission-denied'],
    [
      {
        id: '1',
        op: 'signInWithCredential',
        session,
        credential: { provider: 'facebook.com', token: 'a.b' },
      },
      'unauthenticated',
    ],
    ['{"id":"1","op":"events","events":[{"at":1e999,"destination":"a","name":"b"}]}', 'invalid-argument'],
    [
      { id: '1', op: 'events', events: Array(2).fill({ at: 1, destination: 'a', name: 'b' }) },
      'unauthenticated',
    ],
  ];
  for (const [message, code] of cases)
    expect((await ask(message)).error?.code, String(message).slice(0, 200)).toBe(code);
  expect((await ask({ id: '1', op: 'ping' })).error).toBeUndefined();
});

test('every message from a player gets a response, and the server can read its data at the next start', async () => {
  const ask = await openConnection();
  const { uid } = (await ask({ id: '1', op: 'signInAnonymously', session })).result!;
  const node = `"path":["presence","${uid}"]`;
  const cases: unknown[] = [
    write({ a: 1 }, ['things', '../x']),
    write({ a: 1 }, ['things']),
    write([]),
    write({ text: 'x'.repeat(1024 * 1024) }),
    write({ at: { __time__: [9e15, 0] } }),
    '{"id":"1","op":"commit","writes":[{"kind":"set","path":["things","one"],"data":{"a":1e999}}]}',
    '{"id":"1","op":"commit","writes":[{"kind":"update","path":["things","one"],"changes":[[["__proto__","a"],1]]}]}',
    `{"id":"1","op":"onDisconnect",${node},"value":{"a":{"\\u005f_time__":"x"}}}`,
    `{"id":"1","op":"setNode",${node},"value":{"a":1e999}}`,
    { id: '1', op: 'commit', writes: [], reads: [[path]] },
    { id: '1', op: 'commit', writes: Array(501).fill({ kind: 'delete', path }) },
    { id: '1', op: 'watchQuery', watch: 1, query: { collection: ['things'], startAfter: 1 } },
    query({ where: [{ field: ['a'], is: 'in', value: choices }] }),
    query({ where: [{ field: ['a'], is: 'like', value: 1 }] }),
    query({ limit: 0.5 }),
    query({ ids: ['a/b'] }),
    query({ where: [{ field: ['a'], is: '==', value: 'x'.repeat(100_000) }] }),
    query({ where: [{ field: ['a'], is: 'in', value: [{ a: 1 }] }] }),
    query({ startAfter: [{ toString: 1, valueOf: 1 }] }),
    change(Array.from({ length: 501 }, (_, at) => [[`f${at}`], 1])),
    change([[['a'], { marker: 'arrayUnion', values: Array(1001).fill(1) }]]),
    change([[['a'], { marker: 'arrayRemove', values: Array(1001).fill(1) }]]),
    change([
      [['a'], { marker: 'arrayUnion', values: [1] }],
      [['a'], { marker: 'arrayRemove', values: [1] }],
    ]),
    { id: '1', op: 'watchNode', path: ['presence', 'x'.repeat(1000)] },
  ];
  for (const message of cases) {
    expect((await ask(message)).error?.code, JSON.stringify(message).slice(0, 200)).toBe('invalid-argument');
  }
  await good.documents.set(path, { count: 1 });
  expect((await good.documents.get(path)).data).toEqual({ count: 1 });
});

test('a request with the id of another one gets its response, and changes nothing', async () => {
  const ask = await openConnection();
  const { uid } = (await ask({ id: '1', op: 'signInAnonymously', session })).result!;
  await ask({ ...write({ count: 1 }), id: 'same' });
  expect(await ask({ id: 'same', op: 'updateDisplayName', name: 'Eve' })).toEqual({
    id: 'same',
    result: null,
  });
  expect((await ask({ id: '2', op: 'get', path })).error).toBeUndefined();
  expect(server.services.accounts.copyOf(uid!).displayName).toBeUndefined();
});

test('the memory of one connection is limited', async () => {
  const { presence, live } = server.services;
  const client = { playerId: 'x', send: () => {}, sendNode: () => {} };
  const long = {
    collection: ['things'],
    where: [{ field: ['a'], is: '==', value: 'x'.repeat(90_000) }],
  } as const;
  const questions: ReadonlyArray<(at: number) => unknown> = [
    (at) => presence.watch(client, ['presence', `p${at}`]),
    (at) => live.watchDocument(client, at, ['things', `t${at}`]),
    (at) => live.watchQuery(client, at % 12, long, new Map()),
  ];
  for (const ask of questions) {
    const askOften = () => Array.from({ length: 3001 }, (_, at) => ask(at));
    expect(askOften).toThrow(expect.objectContaining({ code: 'resource-exhausted' }));
    live.releaseAll(client);
    presence.leave(client);
    ask(1);
  }

  server.services.commits.run((documents) => documents.set(path, { text: 'x'.repeat(2000) }));
  const byText = { collection: ['things'], orderBy: [{ field: ['text'] }], limit: 9, ids: [path[1]!] };
  expect(() => live.watchQuery(client, 1, byText, new Map())).toThrow('too long');

  const note = { id: '1', op: 'ping', note: 'x'.repeat(2 * documentLimit) };
  const [stranger, player] = [await openConnection(), await openConnection()];
  await player({ id: '1', op: 'signInAnonymously', session });
  expect((await player(note)).error).toBeUndefined();
  await expect(stranger(note)).rejects.toThrow('cut');
});

test('when memory gets short, a connection of the player and network that hold most is closed', () => {
  const closed: string[] = [];
  const clients = (
    [
      ['honest', 'school', 3],
      ['guest 1', 'cellar', 2],
      ['guest 2', 'cellar', 2],
      ['guest 3', 'cellar', 1],
      ['guest 3', 'cellar', 1.8],
    ] as const
  ).map(([player, network, amount]) => ({
    payers: [player, network],
    amount,
    disconnect: () => closed.push(`${player} ${amount}`),
  }));
  for (const most of [10, 9]) cutGreediest(clients, most, ({ amount }) => amount);
  expect(closed).toEqual(['guest 3 1.8']);
});

/** Opens a connection that sends a part of a long message and then stops. */
async function holdBack(url: string, bytes: number) {
  const socket = new WebSocket(`${url}${basePath}/socket`.replace('http', 'ws'));
  const life = { isOver: false };
  socket.once('close', () => {
    life.isOver = true;
  });
  socket.on('error', () => {});
  await new Promise((resolve) => socket.once('open', resolve));
  socket.send(JSON.stringify({ id: '1', op: 'signInAnonymously', session: randomBytes(30).toString('hex') }));
  await new Promise((resolve) => socket.once('message', resolve));
  const header = Buffer.from([0x81, 0xff, ...Array(12).fill(0)]);
  header.writeUInt32BE(messageLimit, 6);
  const { _socket: wire } = socket as unknown as { _socket: Socket };
  await new Promise((resolve) => wire.write(Buffer.concat([header, Buffer.alloc(bytes)]), resolve));
  return life;
}

test('the memory of unfinished messages is limited, for all senders together', async () => {
  const { url, close } = await startTestServer({ topics: [] });
  const senders: Array<Awaited<ReturnType<typeof holdBack>>> = [];
  for (let count = 0; count < 10; count++) senders.push(await holdBack(url, messageLimit - 1_000_000));
  await vi.waitFor(() => expect(senders.map(({ isOver }) => isOver).indexOf(false)).toBe(1));
  await close();
});

test("a message that is never completed and a download that isn't read are ended after a while", async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
  const pass = async (seconds: number) => {
    for (let passed = 0; passed < seconds; passed += 10) {
      vi.advanceTimersByTime(10_000);
      // Lets pending messages arrive.
      for (let turn = 0; turn < 20; turn++) await setImmediate();
    }
  };
  const { url, services, close } = await startTestServer({ topics: [] });
  const sender = await holdBack(url, 100_000);
  services.files.put('x', 'large', {
    contentType: 'image/png',
    cacheControl: 'no-cache',
    bytes: Buffer.alloc(16 * 1024 * 1024),
  });
  const response = await new Promise<IncomingMessage>((resolve) => {
    get(`${url}${basePath}/files/${services.files.addressOf('large')}`, resolve);
  });
  await pass(400);
  expect(sender.isOver).toBe(false);
  await pass(100);
  expect(sender.isOver).toBe(true);
  await expect(response.resume().toArray()).rejects.toThrow('aborted');
  vi.useRealTimers();
  await close();
});

test("a client that doesn't wait for responses before it asks again is disconnected", async () => {
  const { port } = new URL(server.url);
  const request = 'GET /backend/site/guidelines.html HTTP/1.1\r\nHost: localhost\r\n\r\n';
  const wire = connect(Number(port), 'localhost').on('error', () => {});
  let isOver = false;
  wire.resume().once('close', () => {
    isOver = true;
  });
  wire.write(request);
  await once(wire, 'data');
  wire.write(request.repeat(20));
  await vi.waitFor(() => expect(isOver).toBe(true));
});

test("only pictures that phones can show are stored, under names that the game uses, and none over others'", async () => {
  const { uid } = server.services.accounts.signInAsGuest(session);
  const [avatar, page] = [`profile/avatar/${uid}.png`, Buffer.from('<script>alert("A page")</script>')];
  const cases: Array<[path: string, type: string, body: Uint8Array<ArrayBuffer>, status: number]> = [
    [avatar, 'image/png', pngOf(512, 531), 204],
    [avatar, 'text/html', pngOf(512, 531), 400],
    [avatar, 'image/png', new Uint8Array(page), 400],
    [avatar, 'image/png', pngOf(60_000, 60_000), 400],
    [avatar, 'image/png', pngOf(9, 9).slice(0, 20), 400],
    [avatar, 'image/png', new Uint8Array(fileLimit + 1), 413],
    ['profile/avatar/other.png', 'image/png', pngOf(9, 9), 403],
    ['game/drawings//a b.png', 'image/png', pngOf(9, 9), 403],
    ['game/drawings//...png', 'image/png', pngOf(9, 9), 403],
    ['game/drawings//theirs.png', 'image/png', pngOf(9, 9), 403],
    ['groups/theirs.png', 'image/png', pngOf(9, 9), 403],
    ['groups/own.png', 'image/png', pngOf(9, 9), 204],
  ];
  server.services.commits.run((commit) => {
    commit.set(['drawings_v3', 'theirs'], { pid: 'bob' });
    for (const [id, ownerId] of Object.entries({ theirs: 'bob', own: uid })) {
      const group = newGroupRecord(id, ownerId, { type: 'private', name: 'Owls' });
      commit.set(['groups', id], groupShape.write({ ...group, memberIds: ['bob', uid] }));
    }
  });
  for (const [path, type, body, status] of cases) {
    const headers = { authorization: `Bearer ${session}`, 'content-type': type };
    const query = new URLSearchParams({ path });
    const answer = await fetch(`${server.url}${basePath}/files?${query}`, { method: 'PUT', headers, body });
    expect([path, type, body.length, answer.status]).toEqual([path, type, body.length, status]);
  }
});

test('a file that is sent in parts arrives complete', async () => {
  const { files } = server.services;
  const bytes = randomBytes(600_000);
  files.put('x', 'large', { contentType: 'image/png', cacheControl: 'no-cache', bytes });
  const answer = await fetch(`${server.url}${basePath}/files/${files.addressOf('large')}`);
  expect(bytes.equals(Buffer.from(await answer.arrayBuffer()))).toBe(true);
});

test('the text that one message can read and change is limited', async () => {
  const ask = await openConnection();
  await ask({ id: '1', op: 'signInAnonymously', session });
  await ask(write({ text: 'x'.repeat(1_000_000) }));
  const writes = Array.from({ length: 100 }, (_, at) => ({ kind: 'update', path, changes: [[['a'], at]] }));
  expect((await ask({ id: 'many', op: 'commit', writes })).error?.code).toBe('resource-exhausted');
  expect((await ask({ id: 'often', op: 'call', name: 'readOften' })).error?.code).toBe('resource-exhausted');
});

test('requests that take long delay each other and nobody else', async () => {
  const connections = await Promise.all(Array.from({ length: 8 }, () => openConnection()));
  for (const ask of connections) await ask({ id: '1', op: 'signInAnonymously', session });
  const [player, ...greedy] = connections;
  for (const id of ['x', 'y', 'z']) await player!(write({ text: 'x'.repeat(900_000) }, ['things', id]));
  // The queue measures time, which a busy computer would add to any request.
  vi.useFakeTimers({ toFake: ['performance'] });
  onTestFinished(() => void vi.useRealTimers());
  /** What the server has done since the quick request arrived. */
  const done: string[] = [];
  const { queue } = server.services;
  const add = queue.add.bind(queue);
  const adding = vi.spyOn(queue, 'add').mockImplementation((connection, message, work, cut) => {
    // Other phones may ping at any time.
    const name = ['little', 'ids'].find((part) => message.includes(part));
    if (name === 'little') done.length = 0;
    const note: typeof work = (text, isQuick) => {
      const isDone = work(text, isQuick);
      vi.advanceTimersByTime(isQuick ? 1 : 20);
      if (isDone && name) done.push(name);
      return isDone;
    };
    add(connection, message, note, cut);
  });
  onTestFinished(() => adding.mockRestore());
  const much = query({ ids: ['x', 'y', 'z'] });
  const answers = await Promise.all([
    ...greedy.map((ask) => ask(much)),
    player!({ id: 'little', op: 'get', path }),
  ]);
  expect(done.indexOf('little')).toBeLessThan(2);
  expect(answers.filter(({ error }) => error)).toEqual([]);
});

test('players are answered while a job still has much to do', async () => {
  let left = 0;
  const run = () => {
    left -= 1;
    const end = performance.now() + 10;
    while (performance.now() < end);
  };
  const job = { name: 'work', everySeconds: 0.01, due: () => Array.from({ length: left }, String), run };
  const busy = await startTestServer({ topics: [{ jobs: [job] }] });
  const phone = await busy.connect();
  left = 600;
  await vi.waitFor(() => expect(left).toBeLessThan(600), { interval: 1 });
  await phone.accounts.signInAnonymously();
  expect(left).toBeGreaterThan(0);
  await busy.close();
});

test('a refused watch gets the error, and old games are asked to update', async () => {
  const ask = await openConnection();
  const { changes } = await ask({ id: '1', op: 'watchDocument', watch: 7, path: ['things'] });
  expect(changes?.refused).toEqual([[7, expect.objectContaining({ code: 'invalid-argument' })]]);
  const setNode = { id: '2', op: 'setNode', path: ['presence', 'x'], value: {} };
  for (const [version, code] of [
    [undefined, 'outdated'],
    [rulesVersion - 1, 'outdated'],
    [rulesVersion, 'permission-denied'],
    [rulesVersion + 1, 'unavailable'],
  ]) {
    await ask({ id: '3', op: 'hello', version });
    expect((await ask(setNode)).error?.code, `Version ${version}`).toBe(code);
  }
});

test('an unreadable write for an ended connection is skipped, and a folder can have only one backend', async () => {
  expectLog('error', 'The last write of a connection to presence/x failed');
  const dataDir = mkdtempSync(join(tmpdir(), 'backend-'));
  const start = (): Promise<RunningServer> => startServer({ port: 0, dataDir, topics: [] });
  try {
    const first = await start();
    const broken = "INSERT INTO farewells VALUES ('presence/x', '{\"__time__\":1}'), ('presence/y', '{}')";
    first.services.database.exec(broken);
    await expect(start()).rejects.toThrow(`Another Scrawlix Me (process ${process.pid}) is running`);
    await first.close();
    const second = await start();
    expect(second.services.store.get(['presence', 'y'])?.data.status).toBe('offline');
    expect(second.services.database.prepare('SELECT * FROM farewells').all()).toEqual([]);
    await second.close();
  } finally {
    rmSync(dataDir, { recursive: true });
  }
});

test.each([
  ['bytes=2-4', 206, 'cde'],
  ['bytes=4-', 206, 'efghij'],
  ['bytes=10-5', 200, 'abcdefghij'],
  ['bytes=-5', 200, 'abcdefghij'],
  ['bytes=99-', 416, ''],
  ['nonsense', 200, 'abcdefghij'],
])('a file asked for by the range %s is answered with %i', async (range, status, text) => {
  const folder = mkdtempSync(join(tmpdir(), 'game-'));
  mkdirSync(join(folder, 'built'));
  writeFileSync(join(folder, 'built/a.txt'), 'abcdefghij');
  const game = await startServer({ port: 0, gameDir: folder, topics: [] });
  try {
    const answer = await new Promise<{ status?: number; text: string }>((resolve, reject) => {
      get(`${game.url}/built/a.txt`, { headers: { range } }, async (response) => {
        const parts: Buffer[] = [];
        for await (const part of response) parts.push(part as Buffer);
        resolve({ status: response.statusCode, text: Buffer.concat(parts).toString() });
      })
        .on('error', reject)
        .end();
    });
    expect(answer).toEqual({ status, text });
  } finally {
    await game.close();
    rmSync(folder, { recursive: true });
  }
});

test('an update of the game is served at once', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'game-'));
  for (const name of ['index.html', 'old.txt']) writeFileSync(join(folder, name), 'before');
  const game = await startServer({ port: 0, gameDir: folder, topics: [] });
  const textAt = async (path: string) => (await fetch(`${game.url}${path}`)).text();
  try {
    expect(await textAt('/')).toBe('before');
    rmSync(join(folder, 'old.txt'));
    for (const name of ['index.html', 'new.txt']) writeFileSync(join(folder, name), 'after the update');
    expect((await fetch(`${game.url}/old.txt`)).status).toBe(404);
    expect(await Promise.all(['/', '/invitation', '/new.txt'].map(textAt))).toEqual(
      Array(3).fill('after the update'),
    );
    // Phones that have the game open still use the addresses of its former version.
    mkdirSync(join(folder, 'built/pictures-new'), { recursive: true });
    writeFileSync(join(folder, 'built/pictures-new/cat.svg'), 'a cat');
    expect(await textAt('/built/pictures-old/cat.svg')).toBe('a cat');
  } finally {
    await game.close();
    rmSync(folder, { recursive: true });
  }
});
