import { distinctUntilChanged, map, type Observable } from 'rxjs';
import type { Accounts, AccountUser, ProviderCredential } from '../backend/Backend';
import { BackendError } from '../backend/BackendError';
import { type AuthUser, emptyAuthUser } from '../records/AuthUser';
import { isTrackingRefused } from '../services/account/trackingRefusal';

/** Holds the message for the player when a sign-in has failed. */
class SignInFailure extends Error {
  override readonly name = 'SignInFailure';
  constructor(cause: unknown) {
    const isForbidden = cause instanceof BackendError && cause.code === 'permission-denied';
    super(
      isForbidden ? 'Operation is not allowed.  Please contact support.' : 'An unknown exception occurred.',
      { cause },
    );
  }
}

function authUserFromAccount(account: AccountUser): AuthUser {
  if (!account.uid) return emptyAuthUser;
  const isGuest = account.providerId === 'anonymous' || account.providerId === '';
  return {
    uid: account.uid,
    email: account.email || undefined,
    displayName: account.displayName || undefined,
    photoUrl: account.photo || undefined,
    providerId: isGuest ? undefined : account.providerId,
  };
}

/** Signs players in, out, and links accounts. The sign-in functions return undefined if the player cancelled. */
export class AuthRepository {
  /** Emits the current user first, then each sign-in and sign-out. */
  readonly authUserStream: Observable<AuthUser>;

  readonly facebookLinks: Observable<boolean>;

  constructor(private readonly accounts: Accounts) {
    this.facebookLinks = accounts.users.pipe(
      map(({ providerId }) => providerId === 'facebook.com'),
      distinctUntilChanged(),
    );
    this.authUserStream = accounts.users.pipe(
      distinctUntilChanged((one, other) => one.uid === other.uid),
      map(authUserFromAccount),
    );
  }

  get currentAuthUser(): AuthUser {
    return authUserFromAccount(this.accounts.currentUser);
  }

  signInWithFacebook(): Promise<AuthUser | undefined> {
    return this.signInWith('facebook.com');
  }

  signInWithApple(): Promise<AuthUser | undefined> {
    return this.signInWith('apple.com');
  }

  signInAsGuest(): Promise<AuthUser> {
    return attempt(async () => authUserFromAccount(await this.accounts.signInAnonymously()));
  }

  /**
   * `onCredential` is called when the player has returned from Facebook's page and the request to the backend starts.
   */
  async linkFacebookCredential(onCredential?: () => void): Promise<AuthUser | undefined> {
    try {
      const credential = await this.accounts.askProvider('facebook.com');
      if (credential && this.accounts.currentUser.uid) {
        onCredential?.();
        return authUserFromAccount(await this.accounts.linkWithCredential(credential));
      }
    } catch (error) {
      // The player can allow tracking in the phone's settings, so the caller has to show this error.
      if (isTrackingRefused(error)) throw error;
      console.error('Exception linking to FB:', error);
    }
    return undefined;
  }

  signOut(): Promise<void> {
    return this.accounts.signOut();
  }

  private signInWith(provider: ProviderCredential['provider']): Promise<AuthUser | undefined> {
    return attempt(async () => {
      const credential = await this.accounts.askProvider(provider);
      return credential && authUserFromAccount(await this.accounts.signInWithCredential(credential));
    });
  }
}

async function attempt<Value>(signIn: () => Promise<Value>): Promise<Value> {
  try {
    return await signIn();
  } catch (error) {
    throw new SignInFailure(error);
  }
}
