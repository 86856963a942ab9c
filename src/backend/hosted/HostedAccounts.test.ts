import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Readable } from 'node:stream';
import { deleteApp, initializeApp } from 'firebase/app';
import {
  type Auth,
  connectAuthEmulator,
  initializeAuth,
  inMemoryPersistence,
  signInAnonymously,
} from 'firebase/auth';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { memoryStorage } from '../storage';
import { HostedAccounts } from './HostedAccounts';
import { savedIn } from './savedIn';

/** Simulates the project's account service for one player. */
const apple = { providerId: 'apple.com', rawId: '8', federatedId: '8' };
const facebook = {
  providerId: 'facebook.com',
  rawId: '7',
  federatedId: '7',
  displayName: 'Ada',
  email: 'a@b',
};
let known: object[] = [];
/** The provider that the player signs in with next. */
let next: object = facebook;
let displayName: string | undefined;
let isTaken = false;
/** True if requests are processed but their responses get lost. */
let isAnswerLost = false;
const answers: Readonly<Record<string, (request: { displayName?: string }) => object>> = {
  'accounts:signUp': () => session,
  'accounts:lookup': () => ({ users: [{ localId: 'ada', displayName, providerUserInfo: known }] }),
  'accounts:update': (request) => {
    displayName = request.displayName;
    return { ...session, displayName };
  },
  'accounts:signInWithIdp': () => {
    if (isTaken) return { error: { code: 400, message: 'FEDERATED_USER_ID_ALREADY_LINKED' } };
    known = [...known, next];
    if (isAnswerLost) throw new Error('The connection broke');
    return { ...session, ...next };
  },
};
const seconds = Math.floor(Date.now() / 1000);
const part = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');
const idToken = `${part({ alg: 'none' })}.${part({ sub: 'ada', iat: seconds, exp: seconds + 3600 })}.`;
const session = { localId: 'ada', idToken, refreshToken: 'again', expiresIn: '3600' };

let server: Server;
beforeAll(async () => {
  server = createServer(async (request, response) => {
    const operation = /accounts:\w+/.exec(request.url ?? '')?.[0] ?? '';
    const body = await new Response(Readable.toWeb(request) as ReadableStream).text();
    let answer: object;
    try {
      answer = answers[operation]?.(JSON.parse(body || '{}')) ?? {};
    } catch {
      return void response.destroy();
    }
    response.writeHead('error' in answer ? 400 : 200, { 'content-type': 'application/json' });
    response.end(JSON.stringify(answer));
  });
  await new Promise<void>((resolve) => server.listen(0, resolve));
});
beforeEach(() => {
  [known, displayName, next] = [[], undefined, facebook];
});
afterAll(() => {
  vi.restoreAllMocks();
  server.closeAllConnections();
  server.close();
});

function openAuth(app: string, persistence = [inMemoryPersistence]): Auth {
  const auth = initializeAuth(initializeApp({ apiKey: 'key', projectId: 'demo' }, app), { persistence });
  connectAuthEmulator(auth, `http://127.0.0.1:${(server.address() as AddressInfo).port}`, {
    disableWarnings: true,
  });
  return auth;
}

function openAccounts(app: string, settled = async () => {}, storage = memoryStorage()): HostedAccounts {
  const auth = openAuth(app);
  return new HostedAccounts({ auth, storage, askProvider: async () => undefined, settled });
}

test('an Apple account takes the name that Apple tells once, and is linked when Facebook comes second', async () => {
  const accounts = openAccounts('apple');
  const names: Array<string | undefined> = [];
  accounts.users.subscribe((user) => names.push(user.displayName));
  next = apple;
  const name = 'Ada Lovelace';
  await accounts.signInWithCredential({ provider: 'apple.com', token: 'id', nonce: 'n', name });
  // A new player is named as soon as the sign-in is published.
  expect(names).toEqual([undefined, name]);
  expect(displayName).toBe(name);
  next = facebook;
  const linked = await accounts.linkWithCredential({ provider: 'facebook.com', token: 'fb' });
  expect(linked).toMatchObject({ providerId: 'facebook.com', displayName: name });
});

test('a guest links Facebook and finds friends, who are forgotten at the sign-out', async () => {
  const settled = vi.fn(async () => expect(accounts.currentUser.uid).toBe('ada'));
  const storage = memoryStorage();
  const accounts: HostedAccounts = openAccounts('guest', settled, storage);
  const seen: string[] = [];
  accounts.users.subscribe(({ providerId }) => seen.push(providerId));

  expect(await accounts.signInAnonymously()).toMatchObject({ uid: 'ada', providerId: 'anonymous' });
  const credential = { provider: 'facebook.com', token: 'fb' } as const;
  isTaken = true;
  await expect(accounts.linkWithCredential(credential)).rejects.toMatchObject({ code: 'already-exists' });
  [isTaken, isAnswerLost] = [false, true];
  expect(await accounts.linkWithCredential(credential)).toMatchObject({ uid: 'ada', displayName: 'Ada' });

  const page = (ids: string[], next?: string) =>
    Response.json({ data: ids.map((id) => ({ id })), paging: { next } });
  const ask = vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new TypeError('Failed to fetch'));
  // The game asks again after this error.
  await expect(accounts.friendIds('facebook.com')).rejects.toMatchObject({ code: 'unavailable' });
  ask
    .mockResolvedValueOnce(page(['1', '2'], 'https://graph.facebook.com/next'))
    .mockResolvedValueOnce(page(['3'], 'https://graph.facebook.com/last'))
    .mockRejectedValueOnce(new Error('The line is cut'));
  vi.spyOn(console, 'error').mockReturnValueOnce();
  for (let time = 0; time < 2; time++)
    expect(await accounts.friendIds('facebook.com')).toEqual(['1', '2', '3']);
  expect(ask).toHaveBeenCalledTimes(4);

  // Signs out while the friends are on their way.
  await accounts.linkWithCredential(credential);
  ask.mockImplementationOnce(async () => {
    await accounts.signOut();
    return page(['4']);
  });
  expect(await accounts.friendIds('facebook.com')).toEqual([]);
  expect(settled).toHaveBeenCalledOnce();
  expect(accounts.currentUser.uid).toBe('');
  expect(storage.length).toBe(0);
  expect(seen).toEqual(['', 'anonymous', 'facebook.com', '']);
});

test('a sign-in that an earlier version has saved moves to the first place, and stays there', async () => {
  const [settings, page] = [memoryStorage(), memoryStorage()];
  const start = async (...places: Array<typeof page>) => {
    const auth = openAuth('phone', places.map(savedIn));
    await auth.authStateReady();
    return auth;
  };
  const earlier = await start(page);
  await signInAnonymously(earlier);
  await deleteApp(earlier.app);
  for (const stored of [page, memoryStorage()]) {
    const auth = await start(settings, stored);
    expect(auth.currentUser?.uid).toBe('ada');
    expect(stored.length).toBe(0);
    await deleteApp(auth.app);
  }
});
