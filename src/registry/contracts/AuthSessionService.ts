import type { Observable } from 'rxjs';
import type { AuthUser } from '../../records/AuthUser';
import { serviceKey } from '../Registry';

/** Who is signed in on this device. */
export interface AuthSessionService {
  readonly currentUser: AuthUser;
  readonly isSignedIn: boolean;
  /** The latest user first; the signed-out one has the id "". */
  readonly users: Observable<AuthUser>;
  /** Returns nothing when the player changed their mind. */
  signInWithFacebook(): Promise<AuthUser | undefined>;
  signInWithApple(): Promise<AuthUser | undefined>;
  signInAsGuest(): Promise<AuthUser | undefined>;
  /**
   * Adds Facebook to the account that is signed in; returns nothing when that did not happen. `onCredential` is called
   * when the player has left Facebook's page: from then on the game waits for the backend.
   */
  linkFacebookCredential(onCredential?: () => void): Promise<AuthUser | undefined>;
  readonly isLinkedToFacebook: boolean;
  /** Whether the account is linked, now and after a change. Linking is no new sign-in: `users` says nothing about it. */
  readonly facebookLinks: Observable<boolean>;
  /** Fails when the player is still signed in afterwards. */
  logOut(): Promise<void>;
}
export const AuthSessionService = serviceKey<AuthSessionService>('AuthSessionService');
