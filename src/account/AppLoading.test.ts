import { BehaviorSubject } from 'rxjs';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { startTestServer, type TestServer } from '../../server/testing/testServer';
import type { Backend } from '../backend/Backend';
import type { StoredMap } from '../backend/Documents';
import { openTestPlayers, type TestPlayers } from '../data/players/openTestPlayers';
import type { AppAnalytics } from '../registry/contracts/AppAnalytics';
import type { LoadingStageUpdate } from '../registry/contracts/AppLoadingService';
import { AppLoading } from './AppLoading';
import { AuthRepository } from './AuthRepository';
import { AuthSession } from './AuthSession';
import { loadingStateOf } from './LoadingBloc';

let server: TestServer;
let phone: Backend;
let players: TestPlayers | undefined;
let session: AuthSession | undefined;
let loading: AppLoading;
let stages: string[];
let link: string;
let isOutdated: boolean;
let practised: string;
let isReading: boolean;

beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

beforeEach(async () => {
  phone = await server.connect();
  stages = [];
  link = 'https://game.example/';
  isOutdated = false;
  practised = '';
  isReading = false;
});
afterEach(() => {
  loading.close();
  session?.close();
  players?.close();
});

const openPlayers = (playerId: string) =>
  openTestPlayers(playerId, phone, {
    generateUserName: async (width) => `player${Math.floor(Math.random() * 10 ** (width + 6))}`,
  });

function start(): void {
  const nothing = () => {};
  const analytics = new Proxy({}, { get: () => nothing }) as AppAnalytics;
  const tracked = new Proxy(analytics, {
    get: () => (_event: string, properties?: { stage?: string }) => {
      if (properties?.stage) stages.push(properties.stage);
    },
  });
  session = new AuthSession(new AuthRepository(phone.accounts), phone.presence, analytics);
  const ready = new BehaviorSubject('');
  session.users.subscribe(({ uid }) => {
    if (ready.value === uid) return;
    players?.close();
    players = uid ? openPlayers(uid) : undefined;
    ready.next(uid);
  });
  loading = new AppLoading({
    session,
    ready: { whenReady: async () => {} },
    ownPlayer: () => players!.own,
    players: () => players!.others,
    creation: () => players!.creation,
    analytics: tracked,
    messages: phone.messages,
    isForceUpdateRequired: async () => isOutdated,
    takeInvitation: () => {
      const taken = link;
      link = 'https://game.example/';
      return new URL(taken);
    },
    hasPractised: (playerId) => playerId === practised,
    isAccountPageOpen: () => isReading,
    openOutcome: async () => {},
    showLoadingScreen: nothing,
  });
}

/** Signs in a player who already has a record with these fields. */
async function signInAsKnown(fields: StoredMap): Promise<string> {
  session?.close();
  players?.close();
  const { uid } = await phone.accounts.signInAnonymously();
  players = openPlayers(uid);
  await players.creation.createPlayerFromDisplayName('', '');
  players.close();
  change(uid, fields);
  return uid;
}

const change = (uid: string, fields: StoredMap) =>
  server.services.commits.run((commit) =>
    commit.update(
      ['users', uid],
      Object.entries(fields).map(([key, value]) => [[key], value]),
    ),
  );

test('a new player signs in, gets a profile and sees the tutorial', async () => {
  start();
  expect(loading.latest.stage).toBe('unauthenticated');
  await phone.accounts.signInAnonymously();
  const update = await loading.outcome();
  expect(update).toMatchObject({ stage: 'ftue', signedInThisRun: true });
  expect(update.player.user.name).toMatch(/^player/);
  expect(stages).toEqual([
    'authenticating',
    'unauthenticated',
    'authenticated',
    'checkUserProfile',
    'createUserProfile',
    'preloadChecks',
    'ftue',
    'home',
  ]);
});

test('a known player gets the page that belongs to the record', async () => {
  const cases: [fields: StoredMap, outdated: boolean, stage: string][] = [
    [{ level: 0 }, false, 'ftue'],
    [{ level: 3 }, false, 'home'],
    [{ level: 3, suspended: true }, false, 'suspended'],
    [{ level: 3, suspended: true, playerBanData: { banned: true } }, false, 'banned'],
    [{ level: 3, playerBanData: { banned: true } }, true, 'forceUpdate'],
  ];
  for (const [fields, outdated, stage] of cases) {
    await signInAsKnown(fields);
    isOutdated = outdated;
    start();
    expect((await loading.outcome()).stage, stage).toBe(stage);
    loading.close();
  }
  // The game was closed between the end of the practice game and home.
  isOutdated = false;
  practised = await signInAsKnown({ level: 0 });
  start();
  expect((await loading.outcome()).stage).toBe('home');
});

test('an invitation opens a game with its sender, and an invalid one shows a message at home', async () => {
  const inviter = await signInAsKnown({ level: 2 });
  await signInAsKnown({ level: 3 });
  const cases: [query: string, found: Partial<LoadingStageUpdate>][] = [
    [`playerId=${inviter}`, { invitation: { kind: 'gameInvite', player: expect.anything() } }],
    ['playerId=nobody', { invitation: 'broken' }],
    ['playerId=..%2Fprivate_user%2Fx', { invitation: 'broken' }],
    ['groupId=gone&by=x', { invitation: 'broken' }],
  ];
  for (const [query, found] of cases) {
    link = `https://game.example/invite?${query}`;
    start();
    expect(await loading.outcome(), query).toMatchObject({ stage: 'home', ...found });
    loading.close();
  }
});

test("a new player's invitation is saved until the practice game is over", async () => {
  link = 'https://game.example/invite?playerId=ada';
  await signInAsKnown({ level: 0 });
  start();
  expect(await loading.outcome()).not.toHaveProperty('invitation');
  expect(link).toContain('playerId=ada');
});

test('an unreadable profile is loaded again and does not create a new player', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const uid = await signInAsKnown({ level: 3 });
  vi.spyOn(phone.documents, 'get').mockRejectedValueOnce(new Error('no answer'));
  start();
  await vi.waitFor(() => expect(loading.latest.retrying).toBe(true));
  expect(loadingStateOf(loading.latest).text).toContain('Trying again');
  expect((await loading.outcome()).player.user.id).toBe(uid);
  expect(stages).not.toContain('createUserProfile');
});

test('a ban or suspension ends the game while it lasts, and signing out opens the first page', async () => {
  const uid = await signInAsKnown({ level: 3 });
  start();
  await loading.outcome();
  const reaches = (stage: string) => vi.waitFor(() => expect(loading.latest.stage).toBe(stage));
  change(uid, { suspended: true });
  await reaches('suspended');
  change(uid, { suspended: false });
  await reaches('home');
  // A player who has just asked for deletion reads the account page first.
  isReading = true;
  change(uid, { suspended: true });
  await vi.waitFor(() => expect(players!.own.currentPlayer.user.suspended).toBe(true));
  expect(loading.latest.stage).toBe('home');
  isReading = false;
  change(uid, { playerBanData: { banned: true } });
  await reaches('banned');
  // Somebody else in another tab, while this one slept. They sign out before their profile is loaded.
  stages = [];
  await phone.accounts.signInAnonymously();
  expect(stages[0]).toBe('authenticating');
  await phone.accounts.signOut();
  expect(loading.latest).toMatchObject({ stage: 'unauthenticated', player: { user: { id: '' } } });
});
