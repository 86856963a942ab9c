import { createHash } from 'node:crypto';
import { firstValueFrom } from 'rxjs';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import type { CollectionRules } from '../../../server/documents/AccessRules';
import type { Call } from '../../../server/functions/Functions';
import { startTestServer, type TestServer } from '../../../server/testing/testServer';
import { type Backend, presenceServerTime } from '../Backend';
import { BackendError } from '../BackendError';
import { documentsContract } from '../contract/documentsContract';
import { servicesContract } from '../contract/servicesContract';
import { values } from '../contract/values';
import { increment, type StoredMap, type StoredValue } from '../Documents';
import { isStoredMap } from '../shared/values';
import { memoryStorage } from '../storage';
import { Timestamp } from '../Timestamp';

/** Contract tests of all backends, and tests of what only the local one has. */

function greet({ playerId, data, notify }: Call): string {
  if (!isStoredMap(data)) throw new BackendError('invalid-argument', 'Whom?');
  notify(String(data.playerId), { body: 'Hello', data: { gameId: 'g' } });
  return playerId;
}

const open: CollectionRules = { read: () => true, write: () => true };
let server: TestServer;
let alice: Backend;
let bob: Backend;

beforeAll(async () => {
  const rules = {
    things: open,
    'things/parts': open,
    closed: { ...open, read: () => false },
    presence: open,
  };
  const indexes = [['tags'], ['size']];
  const kinds = { things: { indexes }, 'things/parts': { indexes, compositeIndexes: ['-size tags'] } };
  server = await startTestServer({ kinds, rules, topics: [{ callables: { greet } }] });
  alice = await server.connect();
  bob = await server.connect();
  await alice.accounts.signInAnonymously();
  await bob.accounts.signInAnonymously();
});
afterAll(() => server.close());

documentsContract({ start: async () => [alice, bob], finestTime: 345_678_901, counts: 1000 });
servicesContract({ start: async () => [alice, bob], connect: (storage) => server.connect(storage) });

describe('accounts', () => {
  it("recognises players by their provider's credential, and links guests", async () => {
    const credential = (subject: string, friends: string[] = []) => {
      const identity = { provider: 'facebook.com', subject, name: subject, friends } as const;
      const digest = createHash('sha256').update('nonce').digest('hex');
      return {
        provider: identity.provider,
        token: server.services.providerTokens.issue(identity, digest),
        nonce: 'nonce',
      };
    };
    const [first, second] = [await server.connect(), await server.connect()];
    const guest = await first.accounts.signInAnonymously();
    const linked = await first.accounts.linkWithCredential(credential('ann'));
    expect(linked).toMatchObject({ uid: guest.uid, providerId: 'facebook.com', displayName: 'ann' });
    const again = await second.accounts.signInWithCredential(credential('ann'));
    expect(again).toMatchObject({ uid: guest.uid, isNew: false });
    const other = await second.accounts.signInWithCredential(credential('bob', ['ann']));
    expect(other.isNew).toBe(true);
    expect(await first.accounts.friendIds('facebook.com')).toEqual(['bob']);
    await expect(second.accounts.linkWithCredential(credential('ann'))).rejects.toMatchObject({
      code: 'already-exists',
    });
    const stolen = { ...credential('ann'), nonce: 'guessed' };
    await expect(second.accounts.signInWithCredential(stolen)).rejects.toMatchObject({
      code: 'unauthenticated',
    });
  });
});

it('keeps showing a write that is stored just before its new watch opens', async () => {
  const path = ['things', 'purse'];
  const shown = values<StoredValue | undefined>();
  const watch = () => alice.documents.watchDocument(path, ({ data }) => shown.push(data?.coins));
  const release = watch();
  await alice.documents.set(path, { coins: 1 });
  // This change is sent to the first watch, but shown by the second.
  server.services.commits.run((documents) => documents.update(path, { coins: 2 }));
  release();
  const write = alice.documents.update(path, { coins: increment(1) });
  watch();
  await write;
  await alice.documents.get(path);
  expect(shown.seen.slice(-2)).toEqual([1, 3]);
});

describe('presence', () => {
  it('sets a player to offline when their last connection is gone, in the node and in the document', async () => {
    const storage = memoryStorage();
    const phone = await server.connect(storage);
    const connections = server.services.connections.size;
    const { uid } = await phone.accounts.signInAnonymously();
    const node = ['presence', uid];
    const seen = values<StoredMap | undefined>();
    alice.presence.watchNode(node, seen.push);
    await phone.presence.onDisconnectUpdate(node, { status: 'offline', last_seen: presenceServerTime });
    await phone.presence.setNode(node, { status: 'online', last_seen: presenceServerTime });
    await seen.next((value) => value?.status === 'online' && typeof value.last_seen === 'number');
    const foreign = phone.presence.setNode(['presence', alice.accounts.currentUser.uid], {});
    await expect(foreign).rejects.toMatchObject({ code: 'permission-denied' });
    const newLine = await server.connect(storage);
    await newLine.presence.onDisconnectUpdate(node, { status: 'offline', last_seen: presenceServerTime });
    phone.close();
    await vi.waitFor(() => expect(server.services.connections.size).toBe(connections));
    expect(seen.seen.at(-1)?.status).toBe('online');
    // Another phone of the player goes offline, but this one stays online until it disconnects.
    const otherPhone = await server.connect(storage);
    await otherPhone.presence.onDisconnectUpdate(node, { status: 'offline' });
    for (const status of ['online', 'offline']) await otherPhone.presence.setNode(node, { status });
    expect(seen.seen.at(-1)?.status).toBe('online');
    newLine.close();
    await seen.next((value) => value?.status === 'offline');
    expect((await alice.documents.get(node)).data).toEqual({
      status: 'offline',
      last_seen: expect.any(Timestamp),
    });
  });
});

describe('functions, messages and configuration', () => {
  it('calls functions as the signed-in player and passes on their errors', async () => {
    const message = firstValueFrom(bob.messages.received);
    const uid = bob.accounts.currentUser.uid;
    expect(await alice.functions.call('greet', { playerId: uid })).toBe(alice.accounts.currentUser.uid);
    expect(await message).toEqual({ body: 'Hello', data: { gameId: 'g' } });
    await expect(alice.functions.call('greet')).rejects.toMatchObject({ code: 'invalid-argument' });
    await expect(alice.functions.call('none')).rejects.toMatchObject({ code: 'not-found' });
  });

  it('uses a configuration only after it is activated, and reports changes', async () => {
    alice.config.setDefaults({ colour: 'red', limit: 3 });
    const updates = firstValueFrom(alice.config.updates);
    server.services.config.set({ colour: 'blue', more: { a: 1 } });
    expect(await updates).toEqual(['colour', 'more']);
    await alice.config.fetch();
    expect(alice.config.getText('colour')).toBe('red');
    await alice.config.activate();
    expect(['colour', 'limit', 'more', 'none'].map((key) => alice.config.getText(key))).toEqual([
      'blue',
      '3',
      '{"a":1}',
      '',
    ]);
  });
});
