import { type ChildProcess, spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { filter, firstValueFrom } from 'rxjs';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import type { Backend } from '../src/backend/Backend';
import { increment } from '../src/backend/Documents';
import { connectLocalBackend, type SocketClass } from '../src/backend/local/LocalBackend';
import { basePath, messageLimit } from '../src/backend/shared/protocol';
import { memoryStorage } from '../src/backend/storage';
import { PlayerRepository } from '../src/data/players/PlayerRepository';
import { noPowerups } from '../src/records/PowerupCounts';
import { newWordUsage } from '../src/records/WordUsage';
import type { ServiceOptions } from './Services';
import { startTestServer, type TestServer } from './testing/testServer';

const rules = { things: { read: () => true, write: () => true } };
const path = ['things', 'one'];
const addOne = [[['count'], increment(1)]] as const;
const releases: Array<() => unknown> = [];
afterEach(async () => {
  for (const release of releases.splice(0).reverse()) await release();
});

async function serve(options: ServiceOptions = { rules }): Promise<TestServer> {
  const server = await startTestServer(options);
  releases.push(server.close);
  return server;
}

/** Connects a phone whose connection can be cut at any time. */
function connect(url: string, storage = memoryStorage()) {
  const sockets = new Set<WebSocket>();
  let isCut = false;
  class Radio extends WebSocket {
    constructor(address: string) {
      super(isCut ? 'ws://localhost:1' : address);
      sockets.add(this);
    }
  }
  const phone = connectLocalBackend({
    url: `${url}${basePath}`,
    storage,
    WebSocket: Radio as unknown as SocketClass,
  });
  releases.push(() => phone.close());
  const cut = () => {
    for (const socket of sockets) socket.terminate();
    sockets.clear();
  };
  return {
    phone,
    cut,
    goAway: () => {
      isCut = true;
      cut();
    },
    comeBack: () => {
      isCut = false;
    },
  };
}

const countOf = async (phone: Backend) => (await phone.documents.get(path)).data?.count;

describe('a bad connection', () => {
  it('stores each write exactly once, wherever the connection is cut, and never shows an older state', async () => {
    const server = await serve();
    const { phone, cut } = connect(server.url);
    await phone.accounts.signInAnonymously();
    await phone.documents.set(path, { count: 0 });
    const seen: number[] = [];
    phone.documents.watchDocument(path, ({ data }) => seen.push(Number(data?.count)));
    const writes: Promise<void>[] = [];
    for (let turn = 0; turn < 200; turn++) {
      writes.push(phone.documents.update(path, addOne));
      if (turn % 10 === 0) {
        // Cuts the connection sometimes before the write is sent, sometimes between the write and its response.
        await new Promise((resolve) => setTimeout(resolve, Math.random() * 3));
        cut();
      }
      if (turn % 25 === 0) await Promise.all(writes);
    }
    await Promise.all(writes);
    expect(await countOf(phone)).toBe(200);
    expect(seen).toEqual([...seen].sort((a, b) => a - b));
    expect(seen.at(-1)).toBe(200);
  });

  it('shows own writes at once, sends them later and catches up with what others did', async () => {
    const server = await serve();
    const away = connect(server.url);
    const other = await server.connect();
    await Promise.all([away.phone.accounts.signInAnonymously(), other.accounts.signInAnonymously()]);
    await other.documents.set(path, { count: 1 });
    await other.documents.set(['things', 'two'], { count: 1 });
    let shown = '';
    away.phone.documents.watchQuery({ collection: ['things'] }, (documents) => {
      shown = documents.map(({ id, data }) => `${id}:${data?.count}`).join(' ');
    });
    await vi.waitFor(() => expect(shown).toBe('one:1 two:1'));
    away.goAway();
    const write = away.phone.documents.update(path, addOne);
    await vi.waitFor(() => expect(shown).toBe('one:2 two:1'));
    expect(await countOf(away.phone)).toBe(2);
    await other.documents.delete(['things', 'two']);
    await other.documents.set(['things', 'zwei'], { count: 5 });
    expect(await countOf(other)).toBe(1);
    away.comeBack();
    await write;
    expect(shown).toBe('one:2 zwei:5');
    expect(await countOf(other)).toBe(2);
  });

  it('sends what was left unsent when the game is opened again', async () => {
    const server = await serve();
    const storage = memoryStorage();
    const first = connect(server.url, storage);
    const { uid } = await first.phone.accounts.signInAnonymously();
    await first.phone.documents.set(path, { count: 0 });
    first.goAway();
    const unsent = [1, 2, 3].map((turn) =>
      first.phone.documents.update(path, [...addOne, [['latest'], turn]]),
    );
    first.phone.close();
    await expect(Promise.all(unsent)).rejects.toMatchObject({ code: 'unavailable' });
    const again = connect(server.url, storage);
    expect(again.phone.accounts.currentUser.uid).toBe(uid);
    await vi.waitFor(async () => expect(await countOf(again.phone)).toBe(3));
    expect((await again.phone.documents.get(path)).data?.latest).toBe(3);

    // Signing out offline doesn't lose writes, and still ends the session.
    again.goAway();
    again.phone.documents.update(path, addOne).catch(() => {});
    again.phone.accounts.signOut().catch(() => {});
    again.phone.close();
    const last = connect(server.url, storage);
    expect(last.phone.accounts.currentUser.uid).toBe('');
    const stored = () => server.services.commits.store.get(path)?.data.count;
    await vi.waitFor(() => expect(stored()).toBe(4));
    await vi.waitFor(() => expect(countOf(last.phone)).rejects.toMatchObject({ code: 'unauthenticated' }));
  });

  it('keeps the words that a player picks offline', async () => {
    const server = await serve({});
    const { phone, goAway, comeBack } = connect(server.url);
    const { uid } = await phone.accounts.signInAnonymously();
    const player = new PlayerRepository(phone, uid);
    await player.createUserDocument('', '', 'calm-fox', { coins: 0, colors: [], powerups: noPowerups });
    const records: unknown[] = [];
    const following = player.privateUserStream().subscribe((record) => records.push(record));
    releases.push(() => following.unsubscribe());
    await vi.waitFor(() => expect(records).toHaveLength(1));
    goAway();
    await firstValueFrom(phone.presence.connected.pipe(filter((isConnected) => !isConnected)));
    const saving = player.saveWordUsage({ ...newWordUsage, drawnWords: ['owl'] });
    await vi.waitFor(() => expect(records).toHaveLength(2));
    comeBack();
    expect(await saving).toBe(true);
  });
});

describe('a bad client', () => {
  it("that sends too much at once is disconnected and doesn't affect others", async () => {
    const server = await serve();
    const good = await server.connect();
    await good.accounts.signInAnonymously();
    const socket = new WebSocket(`${server.url}${basePath}/socket`.replace('http', 'ws'));
    releases.push(() => socket.terminate());
    await new Promise((resolve) => socket.once('open', resolve));
    await good.documents.set(path, { count: 1 });
    const closed = new Promise((resolve) => socket.once('close', resolve));
    socket.send('x'.repeat(messageLimit + 1));
    expect(await closed).toBe(1009);
    expect(await countOf(good)).toBe(1);
  });
});

describe('a killed server', () => {
  it('has saved everything that it has confirmed', async () => {
    const dataDir = mkdtempSync(join(tmpdir(), 'backend-'));
    releases.push(() => rmSync(dataDir, { recursive: true }));
    let port = '0';
    let child: ChildProcess | undefined;
    const start = async () => {
      const main = fileURLToPath(new URL('main.ts', import.meta.url));
      child = spawn(process.execPath, ['--import', 'tsx', main], {
        env: { ...process.env, PORT: port, DATA_DIR: dataDir, HOUSE_PLAYERS: 'off' },
        stdio: ['ignore', 'pipe', 'inherit'],
      });
      const [url] = await new Promise<string[]>((resolve) => {
        child?.stdout?.on('data', (text) => resolve(/http:\S+/.exec(String(text)) ?? []));
      });
      port = new URL(url!).port;
      return url!;
    };
    releases.push(() => child?.kill('SIGKILL'));
    const { phone } = connect(await start());
    const { uid } = await phone.accounts.signInAnonymously();
    const own = ['private_user', uid];
    await phone.documents.set(own, { featureData: { privateGroupsCreated: 0 } });
    const first = child!;
    let isBack = false;
    let sent = 0;
    let acknowledged = 0;
    // Each response triggers the next write, so that some are always pending when the server is killed.
    const keepWriting = async () => {
      while (!isBack) {
        sent += 1;
        await phone.documents.update(own, [[['featureData', 'privateGroupsCreated'], increment(1)]]);
        acknowledged += 1;
        if (acknowledged === 150) first.kill('SIGKILL');
      }
    };
    const writers = Array.from({ length: 50 }, keepWriting);
    await vi.waitFor(() => expect(first.signalCode).toBe('SIGKILL'));
    await start();
    isBack = true;
    await Promise.all(writers);
    expect((await phone.documents.get(own)).data).toEqual({ featureData: { privateGroupsCreated: sent } });
    expect(phone.accounts.currentUser.uid).toBe(uid);
  });
});
