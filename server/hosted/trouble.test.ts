import { FieldValue, GeoPoint } from 'firebase-admin/firestore';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { BackendError } from '../../src/backend/BackendError';
import { deleteField, increment, type StoredMap } from '../../src/backend/Documents';
import { connectionEntry, presenceIn } from '../../src/backend/shared/presenceNode';
import { rulesVersion } from '../../src/backend/shared/protocol';
import { defaultQuest, questShape } from '../../src/records/groups/Quest';
import { rules } from '../documents/rules';
import { ownOnly } from '../documents/rules/common';
import { topics } from '../functions';
import { deletionDelayDays } from '../functions/deleteAccounts';
import { expectLog } from '../testing/expectLog';
import { startHostedGame } from '../testing/hosted/startHostedGame';
import { handlePageRequest } from './handlePageRequest';
import { handlePhoneRequests } from './handlePhoneRequests';
import { runDueJobs } from './runDueJobs';
import { syncPresence } from './syncPresence';

let game: Awaited<ReturnType<typeof startHostedGame>>;
let late = 0;
/** Called when a phone reads something. Returns true if it may. */
let mayRead = (_path: string) => true;
/** Simulates a write that the project can never store. */
const failAtThirteen = ({ after }: { readonly after?: StoredMap }) => {
  if (after?.beat === 13) throw new BackendError('unavailable', 'The project cannot do it now');
};
const deleteAccount = vi.fn(async () => {});
const publish = vi.fn(async () => {});
beforeAll(async () => {
  const copyOf = async (uid: string) => ({ uid, email: '', providerId: '' as const, identities: [] });
  const project = { copyOf, deleteAccount, publish, dismiss: async () => {}, removeFile: async () => {} };
  game = await startHostedGame({
    project,
    rules: { ...rules, notes: ownOnly },
    topics: [...topics, { reactions: [{ on: 'notes' as 'heartbeats', run: failAtThirteen }] }],
    clock: () => Date.now() + late,
    mayRead: (path) => mayRead(path),
  });
});
afterAll(() => game.close());

const stored = async (...path: string[]) => (await game.commits.run(({ commit }) => commit.get(path))).answer;

test('a write whose response gets lost shows at once and counts once', async () => {
  expectLog('warn', "The project's functions cannot be reached");
  let isCut = false;
  const phone = game.connect(undefined, async (work) => {
    const answers = await work();
    // The functions have processed the requests, but the response gets lost.
    if (!isCut) return answers;
    isCut = false;
    throw new BackendError('unavailable', 'No line');
  });
  const path = ['notes', phone.accounts.currentUser.uid];
  const seen: Array<StoredMap | undefined> = [];
  phone.documents.watchDocument(path, ({ data }) => seen.push(data));
  await phone.documents.set(path, { beat: 1 });
  isCut = true;
  await phone.documents.update(path, [[['beat'], increment(1)]]);
  expect(seen.slice(-2)).toEqual([{ beat: 1 }, { beat: 2 }]);
  expect(await stored(...path)).toEqual({ beat: 2 });
  expect(await phone.functions.call('searchPlayers', { name: 'nobody', limit: 5 })).toContain('"data":[]');
  const foreign = phone.documents.set(['notes', 'somebody'], { beat: 1 });
  await expect(foreign).rejects.toMatchObject({ code: 'permission-denied' });
  await expect(phone.functions.call('none')).rejects.toMatchObject({ code: 'not-found' });
});

test('fields that were added by hand survive the game’s writes, even if it can’t read them', async () => {
  const phone = game.connect();
  const path = ['notes', phone.accounts.currentUser.uid];
  expectLog('warn', path.join('/'));
  const document = game.commits.game.store.doc(path.join('/'));
  const [home, key, size] = [new GeoPoint(1, 2), Buffer.from('key'), FieldValue.vector([0.5, 1.5])];
  await document.set({ beat: 1, home, old: 1, more: { key, count: 1, old: 1 }, list: [1, size] });
  const seen: Array<StoredMap | undefined> = [];
  phone.documents.watchDocument(path, ({ data }) => seen.push(data));
  await vi.waitFor(() => expect(seen).toEqual([{ beat: 1, old: 1, more: { count: 1, old: 1 }, list: [1] }]));
  await phone.documents.update(path, [
    [['beat'], increment(1)],
    [['more', 'count'], 2],
    [['more', 'old'], deleteField()],
  ]);
  const now = { beat: 2, home, old: 1, more: { key, count: 2 }, list: [1, size] };
  expect((await document.get()).data()).toMatchObject(now);
  await phone.documents.set(path, { beat: 3, more: { count: 2, new: [] }, list: [1] });
  const { '#': version, ...data } = (await document.get()).data()!;
  expect(data).toEqual({ beat: 3, home, more: { key, count: 2, new: [] }, list: [1, size] });
  expect(seen.at(-1)).toEqual({ beat: 3, more: { count: 2, new: [] }, list: [1] });
  expect(version).toBeGreaterThan(1);
});

test('requests that fail temporarily are repeated in order, and never in another player’s name', async () => {
  expectLog('warn', "The project's functions cannot be reached");
  let isDown = true;
  const phone = game.connect(undefined, async (work) => {
    if (!isDown) return work();
    isDown = false;
    throw new BackendError('unavailable', 'No functions');
  });
  const path = ['notes', phone.accounts.currentUser.uid];
  const first = phone.documents.set(path, { beat: 1 });
  await Promise.all([first, phone.documents.update(path, [[['beat'], increment(1)]])]);
  expect(await stored(...path)).toEqual({ beat: 2 });

  isDown = true;
  const left = phone.documents.set(path, { beat: 3 });
  const cut = expect(left).rejects.toMatchObject({ code: 'unavailable' });
  await vi.waitFor(() => expect(isDown).toBe(false));
  const token = phone.accounts.currentUser.uid;
  await phone.accounts.signInAnonymously();
  await cut;
  expect(await stored(...path)).toEqual({ beat: 2 });
  await phone.accounts.signInWithCredential({ provider: 'facebook.com', token });
  await vi.waitFor(async () => expect(await stored(...path)).toEqual({ beat: 3 }));

  isDown = true;
  const last = phone.documents.set(path, { beat: 4 });
  await vi.waitFor(() => expect(isDown).toBe(false));
  await phone.accounts.signOut();
  await last;
  expect(await stored(...path)).toEqual({ beat: 4 });
});

test.each([
  ['done', { beat: 1 }],
  ['cancelled', undefined],
])('what is taken back while nothing comes back is %s, and stays so', async (outcome, expected) => {
  let letGo = () => {};
  const tunnel = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  let first: Promise<string[]> | undefined;
  const phone = game.connect(undefined, (work) => {
    if (first) return work();
    const arrives = outcome === 'done' ? work() : tunnel.then(work);
    first = arrives.then((answers) => tunnel.then(() => answers));
    return first;
  });
  const path = ['notes', phone.accounts.currentUser.uid];
  const recall = new AbortController();
  const change = phone.documents.transaction(async (transaction) => void transaction.set(path, { beat: 1 }), {
    signal: recall.signal,
  });
  await vi.waitFor(() => expect(first).toBeDefined());
  if (expected) await vi.waitFor(async () => expect(await stored(...path)).toEqual(expected));
  recall.abort();
  if (expected) await change;
  else await expect(change).rejects.toMatchObject({ code: 'deadline-exceeded' });
  letGo();
  await first;
  expect(await stored(...path)).toEqual(expected);
});

test('a delayed write is stored before the player’s next one', async () => {
  expectLog('warn', "The project's functions cannot be reached");
  let next: Promise<void> | undefined;
  const goOn = async () => {
    // Just when the phone receives the response.
    for (let step = 0; step < 50; step++) await undefined;
    await phone.documents.set(path, { beat: 2 });
  };
  const phone = game.connect(undefined, async (work) => {
    if (next) return work();
    next = goOn();
    throw new BackendError('unavailable', 'No functions');
  });
  const path = ['notes', phone.accounts.currentUser.uid];
  await phone.documents.set(path, { beat: 1 });
  await next;
  expect(await stored(...path)).toEqual({ beat: 2 });
});

const beat = (count: number, playerId = 'eve') => {
  const write = { kind: 'set', path: ['notes', playerId], data: { beat: count } };
  return JSON.stringify({ id: `beat-${count}`, op: 'commit', writes: [write] });
};
const askAgain = async (requests: readonly string[], version = rulesVersion) => {
  const answers = await handlePhoneRequests(game.commits, 'eve', { version, requests, isAgain: true });
  return answers.map((text) => JSON.parse(text).error?.code);
};

test('a request that crashes the process each time is refused in the end', async () => {
  const run = game.commits.run.bind(game.commits);
  const dying = vi
    .spyOn(game.commits, 'run')
    .mockImplementation((work, asked) => (asked?.requestId ? new Promise(() => {}) : run(work, asked)));
  const tries = async () => (await stored('requests', 'eve', 'carried', 'beat-2.tries'))?.count;
  for (let time = 1; time <= 20; time++) {
    void askAgain([beat(2)]);
    await vi.waitFor(async () => expect(await tries()).toBe(time));
  }
  dying.mockRestore();
  expect(await askAgain([beat(2), beat(3)])).toEqual(['internal', undefined]);
});

test('a request that fails each time is refused in the end, and no longer holds up others', async () => {
  const ask = () => askAgain([beat(13), beat(1)]);
  const codes: unknown[] = [];
  do codes.push((await ask())[0]);
  while (codes.at(-1) === 'unavailable' && codes.length < 100);
  expect(codes.at(-1)).toBe('internal');
  expect(codes.length).toBeGreaterThan(10);
  expect(await ask()).toEqual(['internal', undefined]);
  expect(await stored('notes', 'eve')).toEqual({ beat: 1 });
});

test('a phone with a newer version waits until the backend is updated, however long', async () => {
  const codes = new Set();
  for (let time = 0; time < 25; time++) codes.add((await askAgain([beat(4, 'ada')], rulesVersion + 1))[0]);
  expect([...codes]).toEqual(['unavailable']);
});

test('documents below a new one can be watched while that is still being sent', async () => {
  let ask = () => {};
  const asked = new Promise<void>((resolve) => {
    ask = resolve;
  });
  const phone = game.connect(undefined, async (work) => {
    await asked;
    mayRead = () => true;
    return work();
  });
  const path = ['notes', phone.accounts.currentUser.uid];
  mayRead = (other) => {
    const isBelow = other.startsWith(`${path.join('/')}/`);
    if (isBelow) ask();
    return !isBelow;
  };
  const written = phone.documents.set(path, { beat: 1 });
  const collection = [...path, 'details'];
  const found = await new Promise((resolve, reject) =>
    phone.documents.watchQuery({ collection }, resolve, reject),
  );
  expect(found).toEqual([]);
  await written;
});

test('invalid requests are refused without affecting valid ones', async () => {
  expectLog('error', 'The backend failed');
  const write = { kind: 'set', path: ['notes', 'ada'], data: { beat: 1 } };
  const commit = { op: 'commit', writes: [write] };
  const requests = [
    '{',
    7,
    JSON.stringify({ ...commit, id: 'a/b' }),
    JSON.stringify({ id: 'get', op: 'get', path: ['secrets', 'proofs'] }),
    JSON.stringify({ ...commit, id: 'peek', reads: [[['secrets', 'proofs'], 1]] }),
    JSON.stringify({ ...commit, id: 'late', player: 'former' }),
    JSON.stringify({ ...commit, id: 'good', player: 'ada' }),
  ];
  const answers = await handlePhoneRequests(game.commits, 'ada', { version: rulesVersion, requests });
  expect(answers.map((text) => JSON.parse(text).error?.code)).toEqual([
    ...Array(4).fill('invalid-argument'),
    'permission-denied',
    'unauthenticated',
    undefined,
  ]);
  expect(await handlePhoneRequests(game.commits, 'ada', null)).toEqual([]);
  expect((await handlePageRequest(game.commits, { method: 'GET', address: '//', body: '' })).status).toBe(
    500,
  );
});

test('a phone whose watch has missed a document gets it after the next read', async () => {
  const { documents, accounts } = game.connect();
  const path = ['heartbeats', accounts.currentUser.uid];
  const seen: unknown[] = [];
  documents.watchDocument(path, ({ data }) => seen.push(data?.beat));
  await expect.poll(() => seen).toEqual([undefined]);
  game.loseNewsOf(path.join('/'));
  await game.commits.run(({ commit }) => commit.set(path, { beat: 1 }));
  await documents.transaction(async (transaction) => {
    const { data } = await transaction.get(path);
    transaction.update(path, [[['beat'], Number(data?.beat) + 1]]);
  });
  expect((await stored(...path))?.beat).toBe(2);
  await expect.poll(() => seen[1], { timeout: 10_000 }).toBe(1);
});

test('a query without an index fails, and the next one works', async () => {
  const { documents } = game.connect();
  const [by, sorted] = [{ field: ['level'], is: '==', value: 3 } as const, [{ field: ['name'] }]];
  const question = { collection: ['users'], where: [by], orderBy: sorted };
  await expect(documents.query(question)).rejects.toMatchObject({ code: 'failed-precondition' });
  const refused = await new Promise((resolve) => documents.watchQuery(question, () => {}, resolve));
  expect(refused).toMatchObject({ code: 'failed-precondition' });
  expect(await documents.query({ collection: ['users'], where: [by] })).toEqual([]);
});

test('jobs run when they are due, and delete all data of players who asked for that', async () => {
  const phone = game.connect();
  const playerId = phone.accounts.currentUser.uid;
  await game.commits.run(({ commit }) => {
    commit.set(['users', playerId], { id: playerId, name: 'ada' });
    commit.set(['games_v1', 'ours', 'chat', 'hello'], { m_from: playerId });
    commit.set(['groups', 'owls', 'members', playerId], {});
  });
  const answer = JSON.parse(String(await phone.functions.call('complianceToken')));
  const address = `/backend/data/request?${new URLSearchParams({ t: answer.token, action: 'del' })}`;
  const page = await handlePageRequest(game.commits, { method: 'POST', address, body: 'answer=delete' });
  expect(page.body).toContain('Your account will be deleted');

  let copy = '';
  let after: string | undefined;
  do {
    const asked = { method: 'GET', address: `/backend/data/data_copy?t=${answer.token}`, body: '', after };
    const part = await handlePageRequest(game.commits, asked);
    expect(part.status).toBeUndefined();
    copy += part.body;
    after = part.next;
  } while (after);
  expect(Object.keys(JSON.parse(copy).documents)).toContain(`groups/owls/members/${playerId}`);

  await runDueJobs(game.commits);
  expect(publish).toHaveBeenCalledWith({ inspiration_enable: true });
  expect(await phone.documents.query({ collection: ['daily_content'] })).toHaveLength(4);
  expect((await stored('player_cohorts', playerId))?.retention).toBeDefined();
  const calls = publish.mock.calls.length;
  await runDueJobs(game.commits);
  expect(publish).toHaveBeenCalledTimes(calls);
  expect(await stored('users', playerId)).toBeDefined();

  late = (deletionDelayDays + 1) * 86_400_000;
  for (let run = 0; run < 3; run++) {
    await runDueJobs(game.commits);
    late += 60_000;
  }
  expect(deleteAccount).toHaveBeenCalledWith(playerId);
  const left = await game.commits.run(({ commit }) => commit.ownedBy(playerId));
  expect(left.answer).toEqual([]);
  expect(await stored('users', playerId)).toBeUndefined();
  expect(await stored('games_v1', 'ours', 'chat', 'hello')).toBeUndefined();
  const back = phone.documents.set(['notes', playerId], { beat: 1 });
  await expect(back).rejects.toThrow('Nobody is signed in');
  await syncPresence(game.commits, playerId, async () => ({ status: 'offline' }));
  expect(await stored('presence', playerId)).toBeUndefined();
});

test('a deleted group is cleared however much it holds, but rewards can still be collected', async () => {
  late = 0;
  const [group, won] = [
    ['groups', 'busy'],
    ['groups', 'busy', 'quest', 'won'],
  ];
  const { store } = game.commits.game;
  for (let count = 0; count < 900; count += 300) {
    const batch = store.batch();
    for (let at = count; at < count + 300; at++) batch.set(store.doc(`groups/busy/group_chat/${at}`), {});
    await batch.commit();
  }
  await game.commits.run(({ commit }) => {
    const result = { goalAchieved: true, expired: false, rewardedPlayers: { ada: false } };
    commit.set(group, { name: 'Owls' });
    commit.set(won, { ...questShape.write(defaultQuest()), isActive: false, result });
  });
  await game.commits.run(({ commit }) => commit.delete(group));
  await runDueJobs(game.commits);
  const { answer: left } = await game.commits.run(({ commit }) => commit.below(group));
  expect(left.map(({ path }) => path)).toEqual([won]);
});

test('a player stays online while one of their connections is open', () => {
  const [old, now] = [connectionEntry('old'), connectionEntry('now')].map((entry) => entry.split('/')[1]!);
  const away = { status: 'offline', last_seen: 5 };
  expect(presenceIn({ ...away, lines: { [now!]: true, [old!]: true } })).toEqual({
    ...away,
    status: 'online',
  });
  expect(presenceIn(away)).toEqual(away);
  expect(presenceIn(null)).toBeUndefined();
});

test('a player who comes back while their absence is still being copied ends up online', async () => {
  let status = 'offline';
  await syncPresence(game.commits, 'eve', async () => {
    const node = { status };
    status = 'online';
    return node;
  });
  expect(await stored('presence', 'eve')).toMatchObject({ status: 'online' });
});
