import { firstValueFrom, skip } from 'rxjs';
import { afterAll, expect, test, vi } from 'vitest';
import { startTestServer } from '../../server/testing/testServer';
import { type KeyValueStorage, memoryStorage } from '../backend/storage';
import { openTestPlayers } from '../data/players/openTestPlayers';
import type { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { AuthSessionService } from '../registry/contracts/AuthSessionService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { PlayerFriends } from '../registry/contracts/PlayerFriends';
import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { openPlayerScope } from '../registry/services';
import { finishFacebookLink, linkFacebookAccount } from '../services/account/linkFacebookAccount';
import { AuthRepository } from './AuthRepository';
import { AuthSession } from './AuthSession';

const server = await startTestServer();
afterAll(() => server.close());

const preferences = new Map<string, string>();

/** Starts the game of a player who is signed in on this phone, or signs in a guest. */
async function openGame(storage: KeyValueStorage) {
  const phone = await server.connect(storage);
  const { uid } = phone.accounts.currentUser.uid
    ? phone.accounts.currentUser
    : await phone.accounts.signInAnonymously();
  const players = openTestPlayers(uid, phone);
  const { own, creation } = players;
  const analytics = new Proxy({}, { get: () => () => {} }) as AppAnalytics;
  const scope = openPlayerScope();
  scope.register(OwnPlayer, own);
  scope.register(
    AuthSessionService,
    new AuthSession(new AuthRepository(phone.accounts), phone.presence, analytics),
  );
  scope.register(PreferenceStore, {
    readPreferenceString: (key: string) => preferences.get(key),
    setStringPreference: async (key: string, value: string) => !!preferences.set(key, value),
    removePreference: async (key: string) => preferences.delete(key),
  } as unknown as PreferenceStore);
  finishFacebookLink();
  await own.loadCurrentPlayer();
  return { phone, own, creation, friends: players.scope.get(PlayerFriends) };
}

test('name, picture and friends come from Facebook, also if the game is closed before the account is known to be linked', async () => {
  const photo = 'https://graph.facebook.com/ada/picture';
  const storage = memoryStorage();
  const { phone, creation, friends } = await openGame(storage);
  await creation.createPlayerFromDisplayName('', '');
  const identity = {
    provider: 'facebook.com',
    subject: 'ada',
    name: 'Ada',
    photo,
    friends: ['bob'],
  } as const;
  const token = server.services.providerTokens.issue(identity);
  vi.spyOn(phone.accounts, 'askProvider').mockResolvedValue({ provider: identity.provider, token });
  const session = storage.getItem('backend.session')!;
  const link = phone.accounts.linkWithCredential.bind(phone.accounts);
  const closed = new Promise<void>((close) => {
    vi.spyOn(phone.accounts, 'linkWithCredential').mockImplementation(async (credential) => {
      await link(credential);
      close();
      return new Promise(() => {});
    });
  });
  const found = firstValueFrom(friends.facebookFriendIds.pipe(skip(1)));
  void linkFacebookAccount(() => {});
  await closed;
  expect(await found).toEqual(['bob']);
  storage.setItem('backend.session', session);
  const { own } = await openGame(storage);
  await vi.waitFor(() => expect(own.currentPlayer.user).toMatchObject({ displayName: 'Ada', photo }));
  await vi.waitFor(() => expect(preferences.size).toBe(0));
});
