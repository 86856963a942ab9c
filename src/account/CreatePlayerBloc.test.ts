import { NEVER } from 'rxjs';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { expectLog } from '../../server/testing/expectLog';
import { startTestServer, type TestServer } from '../../server/testing/testServer';
import { BackendError } from '../backend/BackendError';
import { pngOf } from '../backend/contract/pngOf';
import { openTestPlayers } from '../data/players/openTestPlayers';
import { emptyPlayerRecord, type PlayerRecord } from '../records/PlayerRecord';
import { avatarPath } from '../records/UserData';
import type { AppAnalytics } from '../registry/contracts/AppAnalytics';
import type { AuthSessionService } from '../registry/contracts/AuthSessionService';
import type { PlayerCreation } from '../registry/contracts/PlayerCreation';
import { CreatePlayerBloc } from './CreatePlayerBloc';
import { nameFeedback } from './nameFeedback';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

async function openForm() {
  const phone = await server.connect();
  const { uid } = await phone.accounts.signInAnonymously();
  const players = openTestPlayers(uid, phone, { generateUserName: async () => 'proud-yak7' });
  const onCreated = vi.fn(async () => {});
  const bloc = new CreatePlayerBloc({
    ownPlayer: players.own,
    creation: players.creation,
    session: { currentUser: { uid } } as AuthSessionService,
    analytics: { logEvent: () => {} } as unknown as AppAnalytics,
    onCreated,
  });
  const type = (name: string) => bloc.add({ type: 'UserNameEditedEvent', name });
  const says = (text: string) => vi.waitFor(() => expect(nameFeedback(bloc.state).text).toBe(text));
  return { phone, bloc, players, onCreated, type, says };
}

test('a free name is suggested, typed names are checked, and the chosen one creates the player', async () => {
  const first = await openForm();
  await vi.waitFor(() => expect(first.bloc.state.name).toBe('proud-yak7'));
  first.type('abcd');
  first.bloc.add({ type: 'CreateEvent' });
  await first.says('Username has to be at least 5 characters');
  first.type('two words');
  await first.says('username cannot have spaces');
  first.type('shithead');
  await first.says('Please remove inappropriate words');
  first.type('Foxytrot');
  await first.says('Username is available');
  first.bloc.add({ type: 'CreateEvent' });
  first.bloc.add({ type: 'CreateEvent' });
  await vi.waitFor(() => expect(first.onCreated).toHaveBeenCalledTimes(1));
  expect(first.players.own.currentPlayer.user.name).toBe('foxytrot');

  // The player taps Continue before the name check has returned. The name is refused all the same.
  const second = await openForm();
  second.type('foxytrot');
  second.bloc.add({ type: 'CreateEvent' });
  await vi.waitFor(() => expect(second.bloc.state.status).toBe('failed'));
  await second.says('Username already taken');
  expect(second.onCreated).not.toHaveBeenCalled();
  // Typing the last letter again gives the same result.
  second.type('foxytro');
  await second.says('');
  second.type('foxytrot');
  await second.says('Username already taken');
  for (const { bloc, players } of [first, second]) {
    bloc.close();
    players.close();
  }
});

test('a photo that could not be sent before the player was created is sent again', async () => {
  const { phone, bloc, players, onCreated, type } = await openForm();
  vi.spyOn(phone.files, 'upload').mockRejectedValueOnce(new BackendError('unavailable', 'Offline'));
  expectLog('error', avatarPath(players.playerId));
  bloc.add({ type: 'PhotoPickedEvent', photo: pngOf(3, 3) });
  type('vermeer');
  bloc.add({ type: 'CreateEvent' });
  await vi.waitFor(() => expect(onCreated).toHaveBeenCalled());
  bloc.close();
  await vi.waitFor(() => expect(players.own.currentPlayer.user.photo).toContain(players.playerId));
  players.close();
});

test('after a timeout the form can be used again, and a late response still opens the game', async () => {
  vi.useFakeTimers();
  let answer = (_player: PlayerRecord) => {};
  const createPlayer = vi.fn(
    () =>
      new Promise<PlayerRecord>((resolve) => {
        answer = resolve;
      }),
  );
  const onCreated = vi.fn(async () => {});
  const bloc = new CreatePlayerBloc({
    ownPlayer: { uploadAvatar: async () => undefined },
    creation: {
      playerNameCheckResults: NEVER,
      checkPlayerName: () => {},
      generateAvailableUserName: async () => 'proud-yak7',
      createPlayer,
    } as unknown as PlayerCreation,
    session: { currentUser: { uid: 'ada' } } as AuthSessionService,
    analytics: { logEvent: () => {} } as unknown as AppAnalytics,
    onCreated,
  });
  await vi.advanceTimersByTimeAsync(0);
  for (let tap = 0; tap < 2; tap++) {
    bloc.add({ type: 'CreateEvent' });
    expect(bloc.state.status).toBe('creating');
    await vi.advanceTimersByTimeAsync(12_000);
    expect(nameFeedback(bloc.state).text).toBe("Can't reach the game. Please try again");
  }
  answer({ ...emptyPlayerRecord, user: { ...emptyPlayerRecord.user, id: 'ada' } });
  await vi.advanceTimersByTimeAsync(0);
  expect([createPlayer.mock.calls.length, onCreated.mock.calls.length]).toEqual([1, 1]);
  bloc.close();
  vi.useRealTimers();
});
