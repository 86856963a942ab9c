import { fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { WebSocket } from 'ws';
import type { Backend } from '../src/backend/Backend';
import type { Filter, Query } from '../src/backend/Documents';
import { connectLocalBackend, type SocketClass } from '../src/backend/local/LocalBackend';
import { memoryStorage } from '../src/backend/storage';
import type { Report } from './run';

const clients = 200;
const writesPerSecond = 500;
const seconds = 20;

/**
 * Connects 200 phones in pairs, each with ten live queries like those of home and chat, and writes moves and
 * messages. Measures the time from each write to the snapshot on the pair's other phone.
 */
export async function run(report: Report): Promise<void> {
  const dataDir = mkdtempSync(join(tmpdir(), 'bench-'));
  const script = fileURLToPath(new URL('backendServer.ts', import.meta.url));
  const server = fork(script, [dataDir], { execArgv: ['--import', 'tsx'] });
  try {
    const [{ url }] = (await once(server, 'message')) as [{ url: string }];
    const delays: number[] = [];
    const phones = await Promise.all(
      Array.from({ length: clients }, (_, index) => openPhone(url, index, (delay) => delays.push(delay))),
    );
    const written = await writeSteadily(phones);
    server.send('memory');
    const [{ mostMemory }] = (await once(server, 'message')) as [{ mostMemory: number }];
    for (const phone of phones) phone.close();

    delays.sort((a, b) => a - b);
    const at = (part: number) => delays[Math.floor(delays.length * part)] ?? Number.POSITIVE_INFINITY;
    const milliseconds = (value: number) => `${value.toFixed(1)} ms`;
    const megabytes = mostMemory / 1024 / 1024;
    report('Writes a second, carried out', `${written}`, 'at least 490', written >= 490);
    const share = (100 * delays.length) / (writesPerSecond * seconds);
    // Not all of them, since two moves in one game at the same moment can arrive as one snapshot.
    report('Writes seen by the other phone', `${share.toFixed(1)} %`, 'at least 99 %', share >= 99);
    report('From write to snapshot, median', milliseconds(at(0.5)), 'below 20 ms', at(0.5) < 20);
    report('From write to snapshot, 99 %', milliseconds(at(0.99)), 'below 150 ms', at(0.99) < 150);
    report('Memory of the server', `${megabytes.toFixed(0)} MB`, 'below 300 MB', megabytes < 300);
  } finally {
    server.kill();
    rmSync(dataDir, { recursive: true, force: true });
  }
}

const pairOf = (index: number) => `pair${index >> 1}`;
const where = (field: string, is: Filter['is'], value: Filter['value']): Filter => ({
  field: [field],
  is,
  value,
});

async function openPhone(url: string, index: number, onDelay: (delay: number) => void): Promise<Backend> {
  const phone = connectLocalBackend({
    url: `${url}/backend`,
    storage: memoryStorage(),
    WebSocket: WebSocket as unknown as SocketClass,
  });
  await phone.accounts.signInAnonymously();
  const me = `player${index}`;
  const other = `player${index ^ 1}`;
  const game = ['games', pairOf(index)];
  const chat = [...game, 'chat'];
  if (index % 2 === 0) await phone.documents.set(game, { players: [me, other], by: '', sentAt: 0 });
  const newest = { orderBy: [{ field: ['time'], descending: true }] };
  const queries: Query[] = [
    { collection: ['games'], where: [where('players', 'array-contains', me)] },
    { collection: chat, ...newest, limit: 20 },
    ...[1, 2, 3, 4].map((type) => ({
      collection: chat,
      where: [where('time', '>', Date.now() + 3_600_000), where('type', '==', type)],
      ...newest,
    })),
    { collection: ['requests'], where: [where('createdBy', '==', me), where('matched', '==', false)] },
    { collection: ['groups'], where: [where('memberIds', 'array-contains', me)] },
    { collection: ['groups'], where: [where('invitedIds', 'array-contains', me)] },
    { collection: ['spotlight'], where: [where('playerId', '==', other)] },
  ];
  const opened = queries.map(
    (query, which) =>
      new Promise<void>((resolve) => {
        let last = 0;
        phone.documents.watchQuery(query, (documents) => {
          resolve();
          const news = documents.find(({ data }) => data?.by === other)?.data;
          if (which > 1 || !news || Number(news.sentAt) <= last) return;
          last = Number(news.sentAt);
          onDelay(performance.now() - last);
        });
      }),
  );
  await Promise.all(opened);
  return phone;
}

/** Returns the number of writes per second. */
async function writeSteadily(phones: readonly Backend[]): Promise<number> {
  const started = performance.now();
  const writes: Promise<unknown>[] = [];
  while (writes.length < writesPerSecond * seconds) {
    const due = ((performance.now() - started) / 1000) * writesPerSecond;
    while (writes.length < due) {
      const index = (writes.length * 7 + Math.floor(writes.length / clients)) % clients;
      const { documents } = phones[index]!;
      const news = { by: `player${index}`, sentAt: performance.now() };
      const game = ['games', pairOf(index)];
      writes.push(
        writes.length % 2 === 0
          ? documents.update(game, [
              [['by'], news.by],
              [['sentAt'], news.sentAt],
            ])
          : documents.add([...game, 'chat'], { ...news, time: Date.now(), type: 1, text: 'Nice one!' }),
      );
    }
    await new Promise((resolve) => setTimeout(resolve, 2));
  }
  await Promise.all(writes);
  return Math.round((writes.length / (performance.now() - started)) * 1000);
}
