import { beforeAll, describe, expect, it } from 'vitest';
import type { Backend } from '../Backend';
import { type KeyValueStorage, memoryStorage } from '../storage';
import { pngOf } from './pngOf';
import { values } from './values';

export interface ServicesTestSetup {
  /** Returns the phones of two signed-in players. */
  start(): Promise<readonly [Backend, Backend]>;
  /** Connects another phone. Passing a storage again restarts the phone that it belongs to. */
  connect(storage?: KeyValueStorage): Promise<Backend>;
}

/** Tests that the accounts and files of every backend have to pass. */
export function servicesContract({ start, connect }: ServicesTestSetup): void {
  let alice: Backend;
  let bob: Backend;
  beforeAll(async () => {
    [alice, bob] = await start();
  });

  describe('accounts', () => {
    it('keeps a guest signed in, renames, signs out and leaves no watch of the former player', async () => {
      const storage = memoryStorage();
      const phone = await connect(storage);
      const uids: string[] = [];
      phone.accounts.users.subscribe(({ uid }) => uids.push(uid));
      const { uid } = await phone.accounts.signInAnonymously();
      await phone.accounts.updateDisplayName('Ann');
      const refused = values<unknown>();
      phone.documents.watchDocument(['things', 'any'], () => {}, refused.push);
      expect((await connect(storage)).accounts.currentUser).toMatchObject({ uid, displayName: 'Ann' });
      await phone.accounts.signOut();
      expect(uids).toEqual(['', uid, uid, '']);
      expect(await refused.next(() => true)).toMatchObject({ code: 'unauthenticated' });
      expect((await connect(storage)).accounts.currentUser.uid).toBe('');
      expect((await phone.accounts.signInAnonymously()).uid).not.toBe(uid);
    });
  });

  describe('files', () => {
    it('hands files out under addresses that nobody guesses', async () => {
      const path = `profile/avatar/${alice.accounts.currentUser.uid}.png`;
      const picture = pngOf(256, 256);
      const meta = { contentType: 'image/png', cacheControl: 'private, max-age=604800' };
      await expect(alice.files.downloadUrl(path)).rejects.toMatchObject({ code: 'not-found' });
      await alice.files.upload(path, picture, meta);
      const address = await bob.files.downloadUrl(path);
      const answer = await fetch(address);
      expect(answer.headers.get('content-type')).toBe(meta.contentType);
      expect(answer.headers.get('cache-control')).toBe(meta.cacheControl);
      expect(new Uint8Array(await answer.arrayBuffer())).toEqual(picture);
      await expect(bob.files.upload(path, picture, meta)).rejects.toMatchObject({
        code: 'permission-denied',
      });
      const tooLarge = bob.files.upload(path, new Uint8Array(9 * 1024 * 1024), meta);
      await expect(tooLarge).rejects.toMatchObject({ code: 'resource-exhausted' });
    });
  });
}
