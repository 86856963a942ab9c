import {
  type Auth,
  type AuthCredential,
  FacebookAuthProvider,
  getAdditionalUserInfo,
  linkWithCredential,
  OAuthProvider,
  onAuthStateChanged,
  signInAnonymously,
  signInWithCredential,
  signOut,
  type User,
  updateProfile,
} from 'firebase/auth';
import { BehaviorSubject } from 'rxjs';
import { tryUntilDone } from '../../state/tryUntilDone';
import {
  type Accounts,
  type AccountUser,
  type ProviderCredential,
  type ProviderId,
  signedOut,
} from '../Backend';
import { BackendError, isNetworkFailure } from '../BackendError';
import { type KeyValueStorage, saveItem } from '../storage';
import { facebookFriends } from './facebookFriends';
import { withTranslatedErrors } from './hostedError';

/** Facebook returns the friends only right after the sign-in, so they are saved here for later runs of the game. */
const friendsKey = 'backend.friends';

interface HostedAccountsNeeds {
  /** Must know the signed-in user already: wait for `authStateReady`. */
  readonly auth: Auth;
  readonly storage: KeyValueStorage;
  readonly askProvider: Accounts['askProvider'];
  /** Waits until the player's last writes are sent, since that is only possible while the player is signed in. */
  readonly settled: () => Promise<void>;
}

export class HostedAccounts implements Accounts {
  readonly users: BehaviorSubject<AccountUser>;
  readonly askProvider: Accounts['askProvider'];
  private readonly auth: Auth;
  private readonly storage: KeyValueStorage;
  private readonly settled: () => Promise<void>;
  /** Access token to read the player's friends from Facebook. Never saved. */
  private permission = '';
  /** Set during a sign-in, since a new player is named as soon as that is published. */
  private nameFromProvider = '';

  constructor({ auth, storage, askProvider, settled }: HostedAccountsNeeds) {
    this.auth = auth;
    this.storage = storage;
    this.askProvider = askProvider;
    this.settled = settled;
    this.users = new BehaviorSubject(accountOf(auth.currentUser));
    // Another tab may have signed in or out.
    onAuthStateChanged(auth, (user) => this.tell(user));
  }

  get currentUser(): AccountUser {
    return this.users.value;
  }

  async signInAnonymously(): Promise<AccountUser> {
    const { user } = await withTranslatedErrors(signInAnonymously(this.auth));
    this.forgetFriends();
    return this.tell(user);
  }

  async signInWithCredential(credential: ProviderCredential): Promise<AccountUser & { isNew: boolean }> {
    await this.settled();
    const { name = '' } = credential;
    this.nameFromProvider = name;
    try {
      const result = await withTranslatedErrors(
        signInWithCredential(this.auth, toHostedCredential(credential)),
      );
      this.keepPermission(credential);
      if (name && !result.user.displayName) await this.updateDisplayName(name).catch(console.error);
      return { ...this.tell(result.user), isNew: getAdditionalUserInfo(result)?.isNewUser ?? false };
    } finally {
      this.nameFromProvider = '';
    }
  }

  async linkWithCredential(credential: ProviderCredential): Promise<AccountUser> {
    const user = this.player();
    try {
      await withTranslatedErrors(linkWithCredential(user, toHostedCredential(credential)));
    } catch (error) {
      // The account may have been linked all the same, if only the response was lost. The project tells once it can be
      // reached.
      await tryUntilDone(
        () => withTranslatedErrors(user.reload()),
        () => true,
        isNetworkFailure,
      );
      if (!user.providerData.some(({ providerId }) => providerId === credential.provider)) throw error;
    }
    this.keepPermission(credential);
    return this.tell(user);
  }

  async friendIds(provider: ProviderCredential['provider']): Promise<readonly string[]> {
    if (provider !== 'facebook.com') return [];
    const { permission } = this;
    if (permission) {
      const friends = await facebookFriends(permission);
      // Whoever plays next on this phone must not get the friends of a player who has signed out meanwhile.
      if (this.permission === permission) {
        saveItem(this.storage, friendsKey, friends.join(' '));
        this.permission = '';
      }
    }
    return this.storage.getItem(friendsKey)?.split(' ').filter(Boolean) ?? [];
  }

  async updateDisplayName(displayName: string): Promise<void> {
    const user = this.player();
    await withTranslatedErrors(updateProfile(user, { displayName }));
    this.tell(user);
  }

  async signOut(): Promise<void> {
    this.forgetFriends();
    await this.settled();
    await withTranslatedErrors(signOut(this.auth));
    this.tell(null);
  }

  private player(): User {
    const user = this.auth.currentUser;
    if (!user) throw new BackendError('unauthenticated', 'Nobody is signed in');
    return user;
  }

  private keepPermission({ provider, token }: ProviderCredential): void {
    this.forgetFriends();
    if (provider === 'facebook.com') this.permission = token;
  }

  private forgetFriends(): void {
    this.permission = '';
    this.storage.removeItem(friendsKey);
  }

  private tell(user: User | null): AccountUser {
    const account = accountOf(user, this.nameFromProvider);
    if (JSON.stringify(account) !== JSON.stringify(this.users.value)) this.users.next(account);
    return account;
  }
}

/**
 * A linked account may have no name or photo of its own, so the provider's are used. Facebook counts before Apple,
 * whichever was there first: what the game offers depends on whether Facebook is linked.
 */
function accountOf(user: User | null, nameFromProvider = ''): AccountUser {
  if (!user) return signedOut;
  const facebook = user.providerData.find(({ providerId }) => providerId === 'facebook.com');
  const provider = facebook ?? user.providerData[0];
  const sources = [user, provider, ...user.providerData];
  const displayName = sources.find((source) => source?.displayName)?.displayName ?? nameFromProvider;
  const photo = sources.find((source) => source?.photoURL)?.photoURL;
  return {
    uid: user.uid,
    email: sources.find((source) => source?.email)?.email ?? '',
    providerId: (provider?.providerId ?? 'anonymous') as ProviderId,
    ...(displayName && { displayName }),
    ...(photo && { photo }),
  };
}

function toHostedCredential({ provider, token, nonce }: ProviderCredential): AuthCredential {
  if (provider === 'facebook.com') return FacebookAuthProvider.credential(token);
  return new OAuthProvider(provider).credential({ idToken: token, rawNonce: nonce });
}
