import { createHash } from 'node:crypto';
import { firstValueFrom } from 'rxjs';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import type { CollectionRules } from '../../server/documents/AccessRules';
import type { Call } from '../../server/functions/Functions';
import { startTestServer, type TestServer } from '../../server/testing/testServer';
import { type Backend, presenceServerTime } from './Backend';
import { BackendError } from './BackendError';
import {
  arrayRemove,
  arrayUnion,
  type DocumentSnapshot,
  deleteField,
  increment,
  type Query,
  type StoredMap,
  serverTime,
} from './Documents';
import { isStoredMap } from './shared/values';
import { memoryStorage } from './storage';
import { Timestamp } from './Timestamp';

/** What every implementation of the backend must do. */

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
  const kinds = { things: { indexes }, 'things/parts': { indexes, together: ['-size tags'] } };
  server = await startTestServer({ kinds, rules, topics: [{ callables: { greet } }] });
  alice = await server.connect();
  bob = await server.connect();
  await alice.accounts.signInAnonymously();
  await bob.accounts.signInAnonymously();
});
afterAll(() => server.close());

const newPath = () => ['things', alice.documents.newId()];

/** Collects the values of a watch. */
function values<Value>(): {
  seen: Value[];
  next(test: (value: Value) => boolean): Promise<Value>;
  push(value: Value): void;
} {
  const seen: Value[] = [];
  const waiting: Array<() => void> = [];
  return {
    seen,
    push: (value) => {
      seen.push(value);
      for (const check of waiting) check();
    },
    next: (test) =>
      new Promise((resolve) => {
        const check = () => {
          const found = seen.find(test);
          if (found !== undefined) resolve(found);
        };
        waiting.push(check);
        check();
      }),
  };
}

describe('documents', () => {
  it('keeps values as they are and tells missing from failed', async () => {
    const path = newPath();
    expect(await alice.documents.get(path)).toMatchObject({ exists: false, data: undefined });
    const data = {
      text: 'ä 🎨',
      real: 0.5,
      none: null,
      list: [1, [2], { a: true }],
      at: new Timestamp(12, 345_678_901),
    };
    await alice.documents.set(path, data);
    const found = await bob.documents.get(path);
    expect(found.data).toEqual(data);
    expect(found.data?.at).toBeInstanceOf(Timestamp);
    await expect(bob.documents.get(['closed', 'x'])).rejects.toMatchObject({ code: 'permission-denied' });
    await expect(bob.documents.get(['unknown', 'x'])).rejects.toMatchObject({ code: 'permission-denied' });
  });

  it('updates named fields only, by paths that may hold dots, and works markers out', async () => {
    const path = newPath();
    await expect(alice.documents.update(path, [[['a'], 1]])).rejects.toMatchObject({ code: 'not-found' });
    await alice.documents.set(path, { feature: null, keep: 'me', count: 1, tags: ['a', 'b'], gone: 1 });
    await alice.documents.update(path, [
      [['feature', 'x.y', 'z'], 3],
      [['count'], increment(4)],
      [['tags'], arrayUnion('b', 'c')],
      [['gone'], deleteField()],
      [['at'], serverTime()],
    ]);
    await alice.documents.update(path, [[['tags'], arrayRemove('a')]]);
    const { data } = await alice.documents.get(path);
    expect(data).toEqual({
      feature: { 'x.y': { z: 3 } },
      keep: 'me',
      count: 5,
      tags: ['b', 'c'],
      at: expect.any(Timestamp),
    });
  });

  it('answers queries', async () => {
    const collection = [...newPath(), 'parts'];
    const sizes = { a: 3, b: 1, c: 2, d: 2 };
    const batch = alice.documents.batch();
    for (const [id, size] of Object.entries(sizes))
      batch.set([...collection, id], { size, tags: [id, 'all'] });
    await batch.set([...collection, 'bare'], { other: 1 }).commit();
    const ask = async (query: Omit<Query, 'collection'>) =>
      (await bob.documents.query({ collection, ...query })).map(({ id }) => id).join('');
    const bySize = { orderBy: [{ field: ['size'] }] };
    expect(await ask({ where: [{ field: ['size'], is: '>', value: 1 }] })).toBe('acd');
    expect(await ask({ where: [{ field: ['size'], is: '!=', value: 2 }] })).toBe('ab');
    expect(await ask({ where: [{ field: ['size'], is: 'in', value: [1, 3] }] })).toBe('ab');
    expect(await ask({ where: [{ field: ['tags'], is: 'array-contains', value: 'c' }] })).toBe('c');
    expect(await ask({ ids: ['d', 'a', 'zz'] })).toBe('ad');
    expect(await ask({ ...bySize, limit: 3 })).toBe('bcd');
    expect(await ask({ ...bySize, startAfter: [2] })).toBe('a');
    expect(await ask({ ...bySize, endBefore: [3] })).toBe('bcd');
    expect(await ask({ orderBy: [{ field: ['size'], descending: true }, { field: ['tags'] }] })).toBe('acdb');
  });

  it('writes a batch whole or not at all', async () => {
    const [first, missing] = [newPath(), newPath()];
    const batch = alice.documents
      .batch()
      .set(first, { a: 1 })
      .update(missing, [[['a'], 1]]);
    await expect(batch.commit()).rejects.toMatchObject({ code: 'not-found' });
    expect((await alice.documents.get(first)).exists).toBe(false);
  });

  it('loses nothing when transactions meet', async () => {
    const path = newPath();
    await alice.documents.set(path, { count: 0 });
    const count = async (phone: Backend) => {
      for (let turn = 0; turn < 1000; turn++) {
        await phone.documents.transaction(async (transaction) => {
          const { data } = await transaction.get(path);
          transaction.update(path, [[['count'], Number(data?.count) + 1]]);
        });
      }
    };
    await Promise.all([count(alice), count(bob)]);
    expect((await alice.documents.get(path)).data).toEqual({ count: 2000 });
  }, 120_000);
});

describe('watches', () => {
  it('gives the first value of a missing document, then each change, before the write resolves', async () => {
    const path = newPath();
    const [own, other] = [values<DocumentSnapshot>(), values<DocumentSnapshot>()];
    alice.documents.watchDocument(path, own.push);
    const release = bob.documents.watchDocument(path, other.push);
    await own.next((document) => !document.exists);
    await other.next((document) => !document.exists);
    const write = alice.documents.set(path, { size: 1, at: serverTime() });
    await Promise.resolve();
    expect(own.seen.at(-1)?.data).toEqual({ size: 1, at: null });
    await write;
    expect(own.seen.at(-1)?.data).toEqual({ size: 1, at: expect.any(Timestamp) });
    await other.next((document) => document.data?.size === 1);
    release();
    await alice.documents.delete(path);
    await alice.documents.get(path);
    expect(own.seen.at(-1)?.exists).toBe(false);
    expect(other.seen).toHaveLength(2);
  });

  it('keeps a limited query right when documents come, change and go', async () => {
    const collection = [...newPath(), 'parts'];
    const seen = values<string>();
    bob.documents.watchQuery(
      {
        collection,
        where: [{ field: ['size'], is: '>', value: 0 }],
        orderBy: [{ field: ['size'] }],
        limit: 2,
      },
      (documents) => seen.push(documents.map(({ id }) => id).join('')),
    );
    await seen.next((ids) => ids === '');
    for (const [id, size] of Object.entries({ c: 3, b: 2, a: 1 })) {
      await alice.documents.set([...collection, id], { size });
    }
    await seen.next((ids) => ids === 'ab');
    await alice.documents.delete([...collection, 'a']);
    await seen.next((ids) => ids === 'bc');
    await alice.documents.update([...collection, 'b'], [[['size'], 0]]);
    await vi.waitFor(() => expect(seen.seen).toEqual(['', 'c', 'bc', 'ab', 'bc', 'c']));
  });
});

describe('accounts', () => {
  it('keeps a guest signed in, renames, signs out and leaves no watch of the former player', async () => {
    const storage = memoryStorage();
    const phone = await server.connect(storage);
    const uids: string[] = [];
    phone.accounts.users.subscribe(({ uid }) => uids.push(uid));
    const { uid } = await phone.accounts.signInAnonymously();
    await phone.accounts.updateDisplayName('Ann');
    const refused = values<unknown>();
    phone.documents.watchDocument(newPath(), () => {}, refused.push);
    expect((await server.connect(storage)).accounts.currentUser).toMatchObject({ uid, displayName: 'Ann' });
    await phone.accounts.signOut();
    expect(uids).toEqual(['', uid, uid, '']);
    expect(await refused.next(() => true)).toMatchObject({ code: 'unauthenticated' });
    expect((await server.connect(storage)).accounts.currentUser.uid).toBe('');
    expect((await phone.accounts.signInAnonymously()).uid).not.toBe(uid);
  });

  it('knows people again by what their provider vouches for, and links guests', async () => {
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

describe('presence', () => {
  it('says goodbye when the last line of a player is gone, in the node and in the document', async () => {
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
    newLine.close();
    await seen.next((value) => value?.status === 'offline');
    expect((await alice.documents.get(node)).data).toEqual({
      status: 'offline',
      last_seen: expect.any(Timestamp),
    });
  });
});

describe('functions, messages, configuration and files', () => {
  it('calls functions as the signed-in player and passes their refusals on', async () => {
    const message = firstValueFrom(bob.messages.received);
    const uid = bob.accounts.currentUser.uid;
    expect(await alice.functions.call('greet', { playerId: uid })).toBe(alice.accounts.currentUser.uid);
    expect(await message).toEqual({ body: 'Hello', data: { gameId: 'g' } });
    await expect(alice.functions.call('greet')).rejects.toMatchObject({ code: 'invalid-argument' });
    await expect(alice.functions.call('none')).rejects.toMatchObject({ code: 'not-found' });
  });

  it('counts configuration only when activated, and tells of changes', async () => {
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

  it('hands files out under addresses that nobody guesses', async () => {
    const path = `profile/avatar/${alice.accounts.currentUser.uid}.png`;
    const meta = { contentType: 'image/png', cacheControl: 'private, max-age=604800' };
    await expect(alice.files.downloadUrl(path)).rejects.toMatchObject({ code: 'not-found' });
    await alice.files.upload(path, new Uint8Array([1, 2, 3]), meta);
    const address = await bob.files.downloadUrl(path);
    const answer = await fetch(address);
    expect(answer.headers.get('content-type')).toBe(meta.contentType);
    expect(answer.headers.get('cache-control')).toBe(meta.cacheControl);
    expect(new Uint8Array(await answer.arrayBuffer())).toEqual(new Uint8Array([1, 2, 3]));
    await expect(bob.files.upload(path, new Uint8Array(1), meta)).rejects.toMatchObject({
      code: 'permission-denied',
    });
    const tooLarge = bob.files.upload(path, new Uint8Array(9 * 1024 * 1024), meta);
    await expect(tooLarge).rejects.toMatchObject({ code: 'resource-exhausted' });
  });
});
