import type { Observable } from 'rxjs';
import type { Release } from '../state/Disposer';
import type { Documents, StoredMap } from './Documents';

export type ProviderId = 'anonymous' | 'facebook.com' | 'apple.com';

/** The signed-in user; the id is "" if there is none. */
export interface AccountUser {
  readonly uid: string;
  readonly email: string;
  readonly displayName?: string;
  readonly photo?: string;
  readonly providerId: ProviderId | '';
}

export const signedOut: AccountUser = { uid: '', email: '', providerId: '' };

/** The result of a provider's sign-in page: signed, short-lived, and valid for one nonce only. */
export interface ProviderCredential {
  readonly provider: Exclude<ProviderId, 'anonymous'>;
  readonly token: string;
  readonly nonce?: string;
  /** The person's name. Apple tells it only at the first sign-in, and not in the token. */
  readonly name?: string;
}

export interface Accounts {
  readonly currentUser: AccountUser;
  /** Emits the current user, and again after every sign-in, sign-out, linking and profile change. */
  readonly users: Observable<AccountUser>;
  signInAnonymously(): Promise<AccountUser>;
  /** Opens the provider's sign-in page. Resolves to undefined if the player cancels. */
  askProvider(provider: ProviderCredential['provider']): Promise<ProviderCredential | undefined>;
  signInWithCredential(credential: ProviderCredential): Promise<AccountUser & { readonly isNew: boolean }>;
  linkWithCredential(credential: ProviderCredential): Promise<AccountUser>;
  /** Returns the ids that the provider has for the player's friends; none if the player doesn't use this provider. */
  friendIds(provider: ProviderCredential['provider']): Promise<readonly string[]>;
  updateDisplayName(name: string): Promise<void>;
  signOut(): Promise<void>;
}

/** Small live nodes that tell who is online. Times are integers in milliseconds. */
export interface Presence {
  setNode(path: readonly string[], value: StoredMap): Promise<void>;
  /** Done by the server when this client's connection is lost. */
  onDisconnectUpdate(path: readonly string[], value: StoredMap): Promise<void>;
  watchNode(path: readonly string[], onValue: (value: StoredMap | undefined) => void): Release;
  /** Emits at once and after every change: true while connected to the backend. */
  readonly connected: Observable<boolean>;
  goOffline(): void;
  goOnline(): void;
}

/** Replaced by the server's time inside a presence node. */
export const presenceServerTime: StoredMap = { '.sv': 'timestamp' };

export interface Functions {
  /** Resolves within 60 s or fails with a `BackendError`. The backend knows the caller from the sign-in. */
  call(name: string, data?: unknown): Promise<unknown>;
}

export interface Files {
  /** Paths are used exactly as given. Resolves when the file is stored. */
  upload(
    path: string,
    bytes: Uint8Array,
    meta: { contentType: string; cacheControl?: string },
  ): Promise<void>;
  /** Fails with `not-found` if there is no such file. */
  downloadUrl(path: string): Promise<string>;
}

export interface Config {
  setDefaults(values: Readonly<Record<string, string | number | boolean>>): void;
  /** Loads new values, which take effect only after `activate`. */
  fetch(options?: { timeout?: number; minimumInterval?: number }): Promise<void>;
  activate(): Promise<boolean>;
  keys(): string[];
  /** "" for an unknown key. */
  getText(key: string): string;
  /** Emits the keys that have changed on the server. */
  readonly updates: Observable<readonly string[]>;
}

export interface PushMessage {
  readonly title?: string;
  readonly body?: string;
  readonly data: Readonly<Record<string, string>>;
}

/** `unavailable`: this device or browser has no notifications. */
export type PermissionStatus = 'granted' | 'denied' | 'undetermined' | 'unavailable';

/** The system's permission to show notifications. */
export interface SystemNotifications {
  permission(): Promise<PermissionStatus>;
  requestPermission(): Promise<PermissionStatus>;
}

export interface Messages extends SystemNotifications {
  token(): Promise<string | undefined>;
  /** Makes the token invalid. The next one is a new one. */
  deleteToken(): Promise<void>;
  /** The message whose notification has opened the app. Returned only once per start. */
  initialMessage(): Promise<PushMessage | undefined>;
  readonly received: Observable<PushMessage>;
}

/** The backend's log for analytics, attribution and ads. */
export interface EventLog {
  write(destination: string, name: string, properties?: Readonly<Record<string, unknown>>): void;
}

/** Everything that the game needs from a backend. */
export interface Backend {
  readonly accounts: Accounts;
  readonly documents: Documents;
  readonly presence: Presence;
  readonly functions: Functions;
  readonly files: Files;
  readonly config: Config;
  readonly messages: Messages;
  readonly eventLog: EventLog;
  close(): void;
}
