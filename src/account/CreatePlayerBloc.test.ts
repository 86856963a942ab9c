import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startTestServer, type TestServer } from '../../server/testing/testServer';
import { openTestPlayers } from '../data/players/openTestPlayers';
import type { AppAnalytics } from '../registry/contracts/AppAnalytics';
import type { AuthSessionService } from '../registry/contracts/AuthSessionService';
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
  return { bloc, players, onCreated, type, says };
}

test('a free name is suggested, others are looked up, and the chosen one makes a player', async () => {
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

  // Continue before the look-up has answered: the name is still refused.
  const second = await openForm();
  second.type('foxytrot');
  second.bloc.add({ type: 'CreateEvent' });
  await vi.waitFor(() => expect(second.bloc.state.status).toBe('failed'));
  await second.says('Username already taken');
  expect(second.onCreated).not.toHaveBeenCalled();
  // Typing the last letter again says the same.
  second.type('foxytro');
  await second.says('');
  second.type('foxytrot');
  await second.says('Username already taken');
  for (const { bloc, players } of [first, second]) {
    bloc.close();
    players.close();
  }
});
