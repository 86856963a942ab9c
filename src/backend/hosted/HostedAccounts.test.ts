import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { type FirebaseApp, initializeApp } from 'firebase/app';
import { connectAuthEmulator, initializeAuth, inMemoryPersistence } from 'firebase/auth';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { memoryStorage } from '../storage';
import { HostedAccounts } from './HostedAccounts';

/** Simulates the project's account service for one guest who links a Facebook account. */
const facebook = {
  providerId: 'facebook.com',
  rawId: '7',
  federatedId: '7',
  displayName: 'Ada',
  email: 'a@b',
};
let known: object[] = [];
let isTaken = false;
/** True if requests are processed but their responses get lost. */
let isAnswerLost = false;
const answers: Readonly<Record<string, () => object>> = {
  'accounts:signUp': () => session,
  'accounts:lookup': () => ({ users: [{ localId: 'ada', providerUserInfo: known }] }),
  'accounts:signInWithIdp': () => {
    if (isTaken) return { error: { code: 400, message: 'FEDERATED_USER_ID_ALREADY_LINKED' } };
    known = [facebook];
    if (isAnswerLost) throw new Error('The connection broke');
    return { ...session, ...facebook };
  },
};
const seconds = Math.floor(Date.now() / 1000);
const part = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');
const idToken = `${part({ alg: 'none' })}.${part({ sub: 'ada', iat: seconds, exp: seconds + 3600 })}.`;
const session = { localId: 'ada', idToken, refreshToken: 'again', expiresIn: '3600' };

let server: Server;
let app: FirebaseApp;
beforeAll(async () => {
  server = createServer((request, response) => {
    const operation = /accounts:\w+/.exec(request.url ?? '')?.[0] ?? '';
    let answer: object;
    try {
      answer = answers[operation]?.() ?? {};
    } catch {
      return void response.destroy();
    }
    response.writeHead('error' in answer ? 400 : 200, { 'content-type': 'application/json' });
    response.end(JSON.stringify(answer));
  });
  await new Promise<void>((resolve) => server.listen(0, resolve));
  app = initializeApp({ apiKey: 'key', projectId: 'demo' }, 'accounts');
});
afterAll(() => {
  vi.restoreAllMocks();
  server.closeAllConnections();
  server.close();
});

test('a guest links Facebook and finds friends, who are forgotten at the sign-out', async () => {
  const auth = initializeAuth(app, { persistence: inMemoryPersistence });
  connectAuthEmulator(auth, `http://127.0.0.1:${(server.address() as AddressInfo).port}`, {
    disableWarnings: true,
  });
  const settled = vi.fn(async () => expect(accounts.currentUser.uid).toBe('ada'));
  const storage = memoryStorage();
  const accounts: HostedAccounts = new HostedAccounts({
    auth,
    storage,
    askProvider: async () => undefined,
    settled,
  });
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
  const ask = vi.spyOn(globalThis, 'fetch');
  ask
    .mockResolvedValueOnce(page(['1', '2'], 'https://graph.facebook.com/next'))
    .mockResolvedValueOnce(page(['3']));
  for (let time = 0; time < 2; time++)
    expect(await accounts.friendIds('facebook.com')).toEqual(['1', '2', '3']);
  expect(ask).toHaveBeenCalledTimes(2);

  await accounts.signOut();
  expect(settled).toHaveBeenCalledOnce();
  expect(accounts.currentUser.uid).toBe('');
  expect(storage.length).toBe(0);
  expect(seen).toEqual(['', 'anonymous', 'facebook.com', '']);
});
