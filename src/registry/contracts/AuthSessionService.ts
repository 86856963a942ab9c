import type { Observable } from 'rxjs';
import type { AuthUser } from '../../records/AuthUser';
import { serviceKey } from '../Registry';

/** Signs players in and out on this device. */
export interface AuthSessionService {
  readonly currentUser: AuthUser;
  readonly isSignedIn: boolean;
  /** Emits the current user, then every change. The id is "" while signed out. */
  readonly users: Observable<AuthUser>;
  /** Returns undefined if the player cancelled. */
  signInWithFacebook(): Promise<AuthUser | undefined>;
  signInWithApple(): Promise<AuthUser | undefined>;
  signInAsGuest(): Promise<AuthUser | undefined>;
  /**
   * Links the signed-in account to Facebook. Returns undefined if that didn't happen. `onCredential` is called when
   * the player has left Facebook's page and only the backend's response is missing.
   */
  linkFacebookCredential(onCredential?: () => void): Promise<AuthUser | undefined>;
  readonly isLinkedToFacebook: boolean;
  /** The current user with the name and photo that linking has brought. `currentUser` stays as it was at the sign-in. */
  readonly linkedUser: AuthUser;
  /**
   * Emits whether the account is linked, then every change. `users` doesn't emit then, since linking is no new
   * sign-in.
   */
  readonly facebookLinks: Observable<boolean>;
  /** Fails if the player is still signed in afterwards. */
  logOut(): Promise<void>;
}
export const AuthSessionService = serviceKey<AuthSessionService>('AuthSessionService');
