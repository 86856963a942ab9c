import { filter, firstValueFrom, of, take, toArray } from 'rxjs';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { countWatches } from '../../../server/testing/countWatches';
import { expectLog } from '../../../server/testing/expectLog';
import { startTestServer, type TestServer } from '../../../server/testing/testServer';
import { type Backend, signedOut } from '../../backend/Backend';
import { BackendError } from '../../backend/BackendError';
import { pngOf } from '../../backend/contract/pngOf';
import { memoryStorage } from '../../backend/storage';
import { newGameData } from '../../records/GameData';
import { isEmptyPlayer, type PlayerRecord, playerDisplayName } from '../../records/PlayerRecord';
import { PlayerAvatars } from '../../registry/contracts/PlayerAvatars';
import { PlayerFriends } from '../../registry/contracts/PlayerFriends';
import { PlayerRestriction } from '../../registry/contracts/PlayerRestriction';
import { PlayerSearch } from '../../registry/contracts/PlayerSearch';
import type { Players } from '../../registry/contracts/Players';
import { GameModel } from '../games/GameModel';
import { FacebookFriends } from './FacebookFriends';
import { OpponentList } from './OpponentList';
import { openTestPlayers, type TestPlayers } from './openTestPlayers';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

const games = { loadedGames: () => [], gameList: of([]) };

async function openPlayers(backend: Backend, names = ['brave-otter']): Promise<TestPlayers> {
  const uid = backend.accounts.currentUser.uid || (await backend.accounts.signInAnonymously()).uid;
  let next = 0;
  return openTestPlayers(uid, backend, { generateUserName: async () => names[next++ % names.length]! });
}

test('a guest becomes a player only once, and two players see each other go online and offline', async () => {
  const [phoneA, phoneB] = [await server.connect(), await server.connect()];
  const ada = await openPlayers(phoneA, ['calm-fox1']);
  expect(isEmptyPlayer(await ada.own.loadCurrentPlayer())).toBe(true);
  const created = await ada.creation.createPlayerFromDisplayName('', '');
  expect(created.user).toMatchObject({ id: ada.playerId, name: 'calm-fox1', level: 0 });
  expect((await ada.creation.createPlayerFromDisplayName('Somebody Else', '')).user.name).toBe('calm-fox1');

  // The first name is taken, so the second player gets the next one.
  const bob = await openPlayers(phoneB, ['calm-fox1', 'shy-owl2']);
  expect((await bob.creation.createPlayerFromDisplayName('', '')).user.name).toBe('shy-owl2');

  const online = bob.others.playerOnlineStream(ada.playerId);
  await firstValueFrom(online.pipe(filter(Boolean)));
  const leaving = firstValueFrom(online.pipe(filter((isOnline) => !isOnline)));
  phoneA.close();
  await leaving;
  // A presence that can't be read counts as offline.
  server.services.commits.run((commit) => commit.set(['presence', 'somebody'], { status: 'away' }));
  expectLog('error', 'Unreadable document in presence');
  expectLog('error', 'The presence of somebody');
  expect(await firstValueFrom(bob.others.playerOnlineStream('somebody'))).toBe(false);
  ada.close();
  bob.close();
});

test('a new name shows in the games with that player, and a deleted player is called "Somebody"', async () => {
  const [phoneA, phoneB] = [await server.connect(), await server.connect()];
  const [ada, bob] = [await openPlayers(phoneA, ['ada-ant1']), await openPlayers(phoneB, ['bob-bee1'])];
  await ada.creation.createPlayerFromDisplayName('', '');
  await bob.creation.createPlayerFromDisplayName('', '');
  const game = newGameData(ada.playerId, bob.playerId, 'friends');
  const model = new GameModel(ada.playerId, game, (id) => ada.others.playerStream(id));
  const names: string[] = [];
  const watching = model.changes.subscribe(() => names.push(model.opponentName));
  await vi.waitFor(() => expect(names.at(-1)).toBe('Bob-bee1'));
  await bob.own.updateDisplayName('Bobby Tables');
  await vi.waitFor(() => expect(names.at(-1)).toBe('Bobby Tables'));
  expect(await firstValueFrom(ada.others.nameStream('nobody-here'))).toBe('Somebody');
  watching.unsubscribe();
  ada.close();
  bob.close();
});

test('only one of two phones that ask for a name at once gets it', async () => {
  const phones = await Promise.all([server.connect(), server.connect()]);
  const players = await Promise.all(phones.map((phone) => openPlayers(phone)));
  const made = await Promise.all(players.map((player) => player.creation.createPlayer('same-name', '', '')));
  expect(made.filter((player) => !isEmptyPlayer(player))).toHaveLength(1);
  const kinds = ['users', 'inventory', 'private_user'];
  const records = players.map(({ playerId }) =>
    kinds.filter((kind) => server.services.store.get([kind, playerId])),
  );
  expect(records.sort()).toEqual([[], kinds]);
  for (const player of players) player.close();
});

test('a player who signs up on two phones at once is created once', async () => {
  const storage = memoryStorage();
  const first = await openPlayers(await server.connect(storage));
  const phones = [first, await openPlayers(await server.connect(storage))];
  const made = await Promise.all(
    phones.map((phone, at) => phone.creation.createPlayer(`name-${at}`, '', '')),
  );
  expect(made[0]?.user.name).toMatch(/^name-/);
  expect(made[1]?.user.name).toBe(made[0]?.user.name);
  for (const phone of phones) phone.close();
});

test("no player is created while the name can't be checked", async () => {
  const phone = await server.connect();
  const players = await openPlayers(phone, ['late-lynx']);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(phone.documents, 'query').mockRejectedValueOnce(new Error('no line'));
  await expect(players.creation.createPlayerFromDisplayName('', '')).rejects.toThrow('no line');
  expect(isEmptyPlayer(await players.own.loadCurrentPlayer())).toBe(true);
  expect((await players.creation.createPlayerFromDisplayName('', '')).user.name).toBe('late-lynx');
  players.close();
});

test('players are found by name and recommended, without their e-mail addresses', async () => {
  const mia = await openPlayers(await server.connect());
  const phone = await server.connect();
  const max = await openPlayers(phone);
  await mia.creation.createPlayer('miapaints', 'Mia Paints', '');
  await max.creation.createPlayer('maxpaints', '', '');
  server.services.commits.run((commit) =>
    commit.update(['users', mia.playerId], [[['email'], 'mia@example.org']]),
  );

  const search = max.scope.get(PlayerSearch);
  const statuses = firstValueFrom(search.playerSearchResults.pipe(take(2), toArray()));
  search.setPlayerSearchQuery('m');
  search.setPlayerSearchQuery('mia');
  const [searching, found] = await statuses;
  expect(searching).toMatchObject({ query: 'mia', status: 'searching' });
  expect(found?.status).toBe('playerExists');
  expect(found?.players.map(({ user }) => [user.name, user.email])).toEqual([['miapaints', undefined]]);

  // Display names may contain spaces and letters of any script.
  const finds = async (text: string, name: string) => {
    await mia.own.updateDisplayName(name);
    search.setPlayerSearchQuery(text);
    const { players } = await firstValueFrom(
      search.playerSearchResults.pipe(
        filter(({ query, status }) => query === text && status !== 'searching'),
      ),
    );
    expect(players.map(playerDisplayName), text).toEqual([name]);
  };
  await finds('mia pa', 'Mia Paints');
  await finds('élodie d', 'Élodie Dupont');
  await finds('ليلى', 'ليلى حسن');

  const needs = {
    players: max.others,
    friends: max.scope.get(PlayerFriends),
    restriction: max.scope.get(PlayerRestriction),
    games,
  };
  // Home keeps room for recommended players until it hears that there are none.
  const lost = new OpponentList({ ...needs, functions: { call: () => Promise.reject(new Error('Lost')) } });
  expect(lost.recommendedPlayers).toBeUndefined();
  await expect(firstValueFrom(lost.recommendedPlayerList)).resolves.toEqual([]);
  lost.close();
  // Mia, whose game with Max has ended, comes last.
  const ended = { ...games, gameList: of([{ opponentId: mia.playerId } as GameModel]) };
  const opponents = new OpponentList({ ...needs, games: ended, functions: phone.functions });
  const listed = await firstValueFrom(opponents.recommendedPlayerList);
  const names = listed.map(({ user }: PlayerRecord) => user.name);
  expect(names.at(-1)).toBe('miapaints');
  expect(names).not.toContain('maxpaints');
  opponents.close();
  mia.close();
  max.close();
});

test('two hundred views of one player share one live document of each kind', async () => {
  const star = await openPlayers(await server.connect());
  const fan = await openPlayers(await server.connect());
  await star.creation.createPlayer('star-player', '', '');
  const watches = (collection: string) => countWatches(server, `${collection}/${star.playerId}`);
  const before = watches('users');
  const views = Array.from({ length: 200 }, () => [
    fan.scope.get(PlayerAvatars).avatarStream(star.playerId).subscribe(),
    fan.others.playerOnlineStream(star.playerId).subscribe(),
  ]).flat();
  await vi.waitFor(() => expect(watches('presence')).toBe(1));
  expect(watches('users')).toBe(before + 1);
  // The watch ends a little after the last view has closed.
  for (const view of views) view.unsubscribe();
  await vi.waitFor(() => expect([watches('users'), watches('presence')]).toEqual([before, 0]));
  star.close();
  fan.close();
});

test('a picture that was not stored yet when the game was closed is stored at a later start', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const phone = await server.connect();
  const painter = await openPlayers(phone);
  await painter.creation.createPlayer('painter2', '', '');
  const upload = vi.spyOn(phone.files, 'upload');
  upload.mockReturnValueOnce(new Promise(() => {})).mockRejectedValueOnce(new Error('The disk is full'));
  void painter.own.uploadAvatar(pngOf(3, 3));
  painter.close();
  const photoOf = ({ own }: TestPlayers) => own.currentPlayer.user.photo;
  for (const [unsent, uploads, photo] of [
    [pngOf(3, 3), 2, ''],
    [pngOf(3, 3), 3, painter.playerId],
    [undefined, 3, painter.playerId],
  ] as const) {
    const next = await openPlayers(phone);
    expect(next.own.unsentPhoto).toEqual(unsent);
    await next.own.loadCurrentPlayer();
    await vi.waitFor(() => expect(photoOf(next)).toContain(photo));
    await vi.waitFor(() => expect(upload).toHaveBeenCalledTimes(uploads));
    // The photo shows before its address is stored.
    await phone.documents.pendingWrites(['users', painter.playerId]);
    next.close();
  }

  // Of two that wait for the connection, only the second one is sent.
  const offline = new BackendError('unavailable', 'No connection');
  upload.mockRejectedValueOnce(offline).mockClear();
  const [late, next] = [await openPlayers(phone), await openPlayers(phone)];
  await late.own.loadCurrentPlayer();
  await Promise.all([5, 6].map((side) => late.own.uploadAvatar(pngOf(side, side))));
  expect(upload.mock.calls.map(([, png]) => png)).toEqual([pngOf(6, 6), pngOf(6, 6)]);

  // Neither another try nor the next start replaces a newer one from another phone.
  upload.mockRejectedValueOnce(offline);
  const sending = late.own.uploadAvatar(pngOf(4, 4));
  await vi.waitFor(() => expect(upload).toHaveBeenCalledTimes(3));
  await late.own.updatePlayerProfile({ photo: photoOf(late) });
  await next.own.loadCurrentPlayer();
  expect(next.own.unsentPhoto).toBeUndefined();
  await sending;
  expect(upload).toHaveBeenCalledTimes(3);
  late.close();
  next.close();
});

test('a new picture replaces the former one for everybody, and a hidden one is seen by its player only', async () => {
  const painter = await openPlayers(await server.connect());
  const friend = await openPlayers(await server.connect());
  await painter.creation.createPlayer('painter1', '', '');
  const avatars = friend.scope.get(PlayerAvatars);
  const addresses = firstValueFrom(avatars.avatarStream(painter.playerId).pipe(take(3), toArray()));
  const first = firstValueFrom(avatars.avatarStream(painter.playerId).pipe(filter(Boolean)));
  await painter.own.uploadAvatar(pngOf(1, 1));
  await first;
  await painter.own.uploadAvatar(pngOf(2, 2));
  const [none, one, two] = await addresses;
  expect(none).toBe('');
  expect(two).not.toBe(one);
  expect(new Uint8Array(await (await fetch(two!)).arrayBuffer())).toEqual(pngOf(2, 2));

  server.services.commits.run((commit) =>
    commit.update(['users', painter.playerId], [[['hideAvatar'], true]]),
  );
  let seen: string | undefined;
  const view = avatars.avatarStream(painter.playerId).subscribe((address) => {
    seen = address;
  });
  await expect.poll(() => seen).toBe('');
  view.unsubscribe();
  const own = painter.scope.get(PlayerAvatars).avatarStream(painter.playerId);
  expect(await firstValueFrom(own.pipe(filter(Boolean)))).toContain('http');
  painter.close();
  friend.close();
});

test('friends on Facebook come later if the game was started without a connection', async () => {
  vi.useFakeTimers();
  expectLog('error', 'The Facebook friends cannot be read');
  const friendIds = vi.fn(async () => ['bob']).mockRejectedValueOnce(new BackendError('unavailable', ''));
  const users = of({ ...signedOut, uid: 'ada' });
  const functions = { call: async () => '{"success":true,"data":[]}' };
  const friends = new FacebookFriends(functions, {} as Players, { users, friendIds });
  const found = firstValueFrom(friends.facebookFriendIds.pipe(take(2), toArray()));
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await found).toEqual([[], ['bob']]);
  friends.close();
  vi.useRealTimers();
});
