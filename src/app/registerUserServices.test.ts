import { readFile } from 'node:fs/promises';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startTestServer, type TestServer } from '../../server/testing/testServer';
import type { Backend } from '../backend/Backend';
import { isEmptyPlayer } from '../records/PlayerRecord';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { PlayerService } from '../registry/contracts/PlayerService';
import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { WordService } from '../registry/contracts/WordService';
import { appScope, closePlayerScope, hasService, service } from '../registry/services';
import { registerUserServices } from './registerUserServices';

vi.mock('@capacitor/app', () => ({ App: { addListener: async () => ({ remove: () => {} }) } }));

let server: TestServer;
beforeAll(async () => {
  // Files of the game come from the disk here instead of its own address.
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', async (address: string) =>
    address.startsWith('/') ? new Response(await readFile(`.${address}`)) : fetch(address),
  );
  server = await startTestServer();
  const nothing = () => undefined;
  const deaf = new Proxy({}, { get: () => nothing });
  appScope.register(AppAnalytics, deaf as AppAnalytics);
  appScope.register(PreferenceStore, deaf as PreferenceStore);
});
afterAll(() => server.close());

/** Live documents and queries that the server holds for all phones. */
function countWatches(): number {
  const { live } = server.services;
  const kept = live as unknown as Record<'documents' | 'queries', Map<string, Set<unknown>>>;
  return [kept.documents, kept.queries]
    .flatMap((watches) => [...watches.values()])
    .reduce((sum, watches) => sum + watches.size, 0);
}

async function playAs(phone: Backend, name: string): Promise<string> {
  const identity = { provider: 'facebook.com', subject: name, name, friends: [] } as const;
  const token = server.services.providerTokens.issue(identity);
  const { uid } = await phone.accounts.signInWithCredential({ provider: identity.provider, token });
  registerUserServices(uid, phone);
  const players = service(PlayerService);
  if (isEmptyPlayer(await players.loadCurrentPlayer())) await players.createPlayerFromDisplayName(name, '');
  await service(WordService).loaded();
  expect(players.currentPlayer.user).toMatchObject({ id: uid, displayName: name });
  return uid;
}

test('two players take turns on one phone twenty times and leave nothing behind', async () => {
  const phone = await server.connect();
  const touched: { while: string; path: string }[] = [];
  let playing = '';
  server.services.commits.onCommit((changes) => {
    for (const path of changes.keys()) touched.push({ while: playing, path });
  });
  const ids: Record<string, string> = {};
  const timers: number[] = [];
  for (let round = 0; round < 20; round++) {
    playing = round % 2 ? 'Ada' : 'Bob';
    const id = await playAs(phone, playing);
    expect(ids[playing] ?? id).toBe(id);
    ids[playing] = id;
    expect(countWatches()).toBeGreaterThan(0);
    closePlayerScope();
    // Pages that are leaving may be drawn once more.
    expect([hasService(PlayerService), service(PlayerService).playerId]).toEqual([false, id]);
    await vi.waitFor(() => expect(countWatches()).toBe(0));
    await phone.accounts.signOut();
    playing = '';
    timers.push(process.getActiveResourcesInfo().filter((kind) => kind === 'Timeout').length);
  }
  expect(Math.max(...timers.slice(4))).toBeLessThanOrEqual(Math.max(...timers.slice(0, 4)));
  for (const [one, other] of [
    ['Ada', 'Bob'],
    ['Bob', 'Ada'],
  ] as const) {
    const others = touched.filter((change) => change.while === one && change.path.includes(ids[other]!));
    expect(others).toEqual([]);
  }
});
