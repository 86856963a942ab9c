import { Capacitor } from '@capacitor/core';
import { filter, firstValueFrom } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { startTestServer } from '../../../server/testing/testServer';
import { BackendError } from '../BackendError';
import { Outbox } from '../connection/Outbox';
import { memoryStorage } from '../storage';
import { recallSession } from './LocalAccounts';

const appSettings = vi.hoisted(() => new Map<string, string>());
vi.mock('@capacitor/preferences', () => ({
  Preferences: {
    get: async ({ key }: { key: string }) => ({ value: appSettings.get(key) ?? null }),
    set: async ({ key, value }: { key: string; value: string }) => void appSettings.set(key, value),
    remove: async ({ key }: { key: string }) => void appSettings.delete(key),
  },
}));

it('signs one player in and out in all tabs of a browser', async () => {
  const browser = new EventTarget();
  vi.stubGlobal('addEventListener', browser.addEventListener.bind(browser));
  const tell = () => browser.dispatchEvent(Object.assign(new Event('storage'), { key: 'backend.session' }));
  const server = await startTestServer();
  const storage = memoryStorage();
  const [one, other] = [await server.connect(storage), await server.connect(storage)];

  const signIn = () => {
    const identity = { provider: 'facebook.com', subject: 'ada', name: 'Ada', friends: [] } as const;
    const token = server.services.providerTokens.issue(identity);
    return one.accounts.signInWithCredential({ provider: identity.provider, token });
  };
  const { uid } = await signIn();
  const saved = vi.spyOn(storage, 'setItem');
  tell();
  expect(other.accounts.currentUser.uid).toBe(uid);
  // Two tabs that save what they hear could answer each other for ever.
  expect(saved).not.toHaveBeenCalled();
  expect((await other.documents.get(['private_user', uid])).exists).toBe(false);

  // A write that couldn't be stored yet comes before the sign-out, and isn't sent as the next player's.
  const full = new BackendError('unavailable', 'The disk is full');
  const stored = vi.spyOn(server.services.commits, 'runOnce').mockImplementationOnce(() => {
    throw full;
  });
  const write = other.documents.set(['private_user', uid], {});
  await vi.waitFor(() => expect(stored).toHaveBeenCalled());
  await one.accounts.signOut();
  tell();
  await expect(write).rejects.toMatchObject({ code: 'unavailable' });
  expect(new Outbox(storage).open(uid)).toEqual([]);
  await signIn();
  tell();
  expect((await other.documents.get(['private_user', uid])).exists).toBe(true);

  /** Reconnects the other tab, and runs this while it is about to hear who is signed in. */
  const duringGreeting = async (run: () => void) => {
    const { accounts, connections } = server.services;
    const userOf = accounts.userOf.bind(accounts);
    const greeting = new Promise<void>((resolve) => {
      vi.spyOn(accounts, 'userOf').mockImplementationOnce((session) => {
        const user = userOf(session);
        run();
        resolve();
        return user;
      });
    });
    [...connections].at(-1)!.disconnect();
    await greeting;
    await firstValueFrom(other.presence.connected.pipe(filter(Boolean)));
  };
  await duringGreeting(() => void one.accounts.signOut());
  tell();
  expect(other.accounts.currentUser.uid).toBe('');

  await signIn();
  tell();
  await other.documents.get(['private_user', uid]);
  await one.accounts.signOut();
  // The server may refuse a write before the tab hears of the sign-out. It waits all the same.
  await expect(other.documents.set(['private_user', uid], {})).rejects.toMatchObject({ code: 'unavailable' });
  expect(new Outbox(storage).open(uid)).toHaveLength(1);
  const next = await one.accounts.signInAnonymously();
  await duringGreeting(tell);
  expect(other.accounts.currentUser.uid).toBe(next.uid);
  await expect(other.documents.get(['private_user', uid])).rejects.toMatchObject({
    code: 'permission-denied',
  });
  await signIn();
  tell();
  await vi.waitFor(() => expect(new Outbox(storage).open(uid)).toEqual([]));
  vi.unstubAllGlobals();
  await server.close();
});

it('keeps a guest signed in when the phone has deleted what the app’s page had stored', async () => {
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true);
  const server = await startTestServer();
  const start = async () => {
    const storage = memoryStorage();
    await recallSession(server.url, storage);
    return (await server.connect(storage)).accounts;
  };
  const { uid } = await (await start()).signInAnonymously();
  const again = await start();
  expect(again.currentUser.uid).toBe(uid);
  await again.signOut();
  expect((await start()).currentUser.uid).toBe('');
  vi.restoreAllMocks();
  await server.close();
});
