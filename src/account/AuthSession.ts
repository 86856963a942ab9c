import { BehaviorSubject, type Observable } from 'rxjs';
import type { Presence } from '../backend/Backend';
import { type AuthUser, emptyAuthUser } from '../records/AuthUser';
import type { TrackingAuthType } from '../records/tracking';
import type { AppAnalytics } from '../registry/contracts/AppAnalytics';
import type { AuthSessionService } from '../registry/contracts/AuthSessionService';
import { Disposer } from '../state/Disposer';
import type { AuthRepository } from './AuthRepository';

/** Holds the signed-in user and reports sign-ins to the analytics. */
export class AuthSession implements AuthSessionService {
  private readonly resources = new Disposer();
  private readonly latest: BehaviorSubject<AuthUser>;
  readonly users: Observable<AuthUser>;

  constructor(
    private readonly repository: AuthRepository,
    private readonly presence: Pick<Presence, 'goOffline' | 'goOnline'>,
    private readonly analytics: AppAnalytics,
  ) {
    this.latest = new BehaviorSubject(repository.currentAuthUser);
    this.users = this.latest.asObservable();
    let reported = '';
    this.resources.add(
      repository.authUserStream.subscribe((user) => {
        if (user.uid !== this.currentUser.uid) this.latest.next(user);
        if (user.uid && user.uid !== reported) this.reportLogin(user);
        reported = user.uid;
      }),
    );
  }

  close(): void {
    this.resources.dispose();
    this.latest.complete();
  }

  get currentUser(): AuthUser {
    return this.latest.value;
  }

  get isSignedIn(): boolean {
    return this.currentUser.uid !== '';
  }

  get facebookLinks(): Observable<boolean> {
    return this.repository.facebookLinks;
  }

  get isLinkedToFacebook(): boolean {
    return this.linkedUser.providerId === 'facebook.com';
  }

  get linkedUser(): AuthUser {
    return this.repository.currentAuthUser;
  }

  signInWithFacebook(): Promise<AuthUser | undefined> {
    return this.signIn('facebook', () => this.repository.signInWithFacebook());
  }

  signInWithApple(): Promise<AuthUser | undefined> {
    return this.signIn('apple', () => this.repository.signInWithApple());
  }

  signInAsGuest(): Promise<AuthUser | undefined> {
    return this.signIn('anonymous', () => this.repository.signInAsGuest());
  }

  linkFacebookCredential(onCredential?: () => void): Promise<AuthUser | undefined> {
    return this.repository.linkFacebookCredential(onCredential);
  }

  /**
   * Goes offline first: after the sign-out the presence could not be updated, and friends would still see the player
   * online.
   */
  async logOut(): Promise<void> {
    this.presence.goOffline();
    try {
      await this.repository.signOut();
    } catch (error) {
      console.error('Exception:', error);
      // The phone is signed out even if the backend could not be told.
      if (this.repository.currentAuthUser.uid) throw error;
    } finally {
      this.presence.goOnline();
    }
  }

  private async signIn(
    type: TrackingAuthType,
    run: () => Promise<AuthUser | undefined>,
  ): Promise<AuthUser | undefined> {
    let user: AuthUser | undefined;
    try {
      user = await run();
    } finally {
      // Tells all subscribers that still nobody is signed in, so that none of them keeps waiting.
      if (!user && !this.isSignedIn) this.latest.next(emptyAuthUser);
    }
    if (user) this.reportSignUp(user.uid, type);
    return user;
  }

  private reportSignUp(uid: string, type: TrackingAuthType): void {
    this.analytics.logBackendAnalyticsEvent('sign_up', { method: type });
    this.analytics.alias(uid);
    this.analytics.trackProductEvent('signup', { auth_type: type });
    this.analytics.trackAttributionEvent('signUp', { user_id: uid, auth_type: type });
  }

  private reportLogin({ uid, providerId = '' }: AuthUser): void {
    this.analytics.logBackendAnalyticsEvent('login', { method: providerId });
    this.analytics.identify(uid);
    this.analytics.trackProductEvent('login', { auth_type: providerId });
    this.analytics.trackAttributionEvent('login', { user_id: uid, auth_type: providerId });
  }
}
