import type { Persistence } from 'firebase/auth';
import { loadEnv } from 'vite';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { type Backend, presenceServerTime } from '../Backend';
import { documentsContract } from '../contract/documentsContract';
import { servicesContract } from '../contract/servicesContract';
import { values } from '../contract/values';
import type { StoredMap } from '../Documents';
import { randomId } from '../shared/protocol';
import { type KeyValueStorage, memoryStorage } from '../storage';
import { browserPlatform } from './browserPlatform';
import { connectHostedBackend } from './HostedBackend';
import { readHostedSettings } from './hostedSettings';
import { savedIn } from './savedIn';

/**
 * Runs the contract tests against a real project. It must be one for tests, set up with `npm run hosted -- contract`.
 */

const settings = readHostedSettings(loadEnv('test', process.cwd()));
if (!settings)
  throw new Error('Name the project by VITE_HOSTED_PROJECT, VITE_HOSTED_API_KEY and VITE_HOSTED_APP');

const phones: Backend[] = [];

async function connect(storage = memoryStorage()): Promise<Backend> {
  const phone = await connectHostedBackend({
    settings: settings!,
    platform: { ...browserPlatform, signInPlaces: [signInPlace(storage)] },
    storage,
    name: randomId(),
  });
  phones.push(phone);
  return phone;
}

let players: readonly [Backend, Backend];
beforeAll(async () => {
  players = [await connect(), await connect()];
  for (const player of players) await player.accounts.signInAnonymously();
  await players[0].documents.get(['things', 'any']).catch((cause) => {
    const steps = 'npm run hosted -- contract, and deploy what it makes';
    throw new Error(`The project is not ready for these tests. First: ${steps}`, { cause });
  });
});
afterAll(() => {
  for (const phone of phones) phone.close();
});

documentsContract({ start: async () => players, finestTime: 345_678_000, counts: 10 });
servicesContract({ start: async () => players, connect });

describe('presence and functions', () => {
  it('says goodbye when the line of a player is gone', async () => {
    const [alice] = players;
    const phone = await connect();
    const { uid } = await phone.accounts.signInAnonymously();
    const node = ['presence', uid];
    const seen = values<StoredMap | undefined>();
    alice.presence.watchNode(node, seen.push);
    await phone.presence.onDisconnectUpdate(node, { status: 'offline', last_seen: presenceServerTime });
    await phone.presence.setNode(node, { status: 'online', last_seen: presenceServerTime });
    await seen.next((value) => value?.status === 'online' && typeof value.last_seen === 'number');
    const foreign = phone.presence.setNode(['presence', alice.accounts.currentUser.uid], {});
    await expect(foreign).rejects.toMatchObject({ code: 'permission-denied' });
    phone.presence.goOffline();
    await seen.next((value) => value?.status === 'offline');
  });

  it('says which function is missing', async () => {
    await expect(players[0].functions.call('none')).rejects.toMatchObject({ code: 'not-found' });
  });
});

/** Saves the sign-in in `storage`, so that a phone can be restarted without a browser. */
function signInPlace(storage: KeyValueStorage): Persistence {
  // Removes the phone's name at the end of the key, which is new after each restart.
  const place = (key: string) => key.slice(0, key.lastIndexOf(':'));
  return savedIn({
    getItem: (key) => storage.getItem(place(key)),
    setItem: (key, text) => storage.setItem(place(key), text),
    removeItem: (key) => storage.removeItem(place(key)),
  });
}
