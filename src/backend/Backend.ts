import type { Observable } from 'rxjs';
import type { Release } from '../state/Disposer';
import type { Documents, StoredMap } from './Documents';

export type ProviderId = 'anonymous' | 'facebook.com' | 'apple.com';

/** Who is signed in; a signed-out user has the id "". */
export interface AccountUser {
  readonly uid: string;
  readonly email: string;
  readonly displayName?: string;
  readonly photo?: string;
  readonly providerId: ProviderId | '';
}

export const signedOut: AccountUser = { uid: '', email: '', providerId: '' };

/** What a provider's sign-in page hands out; signed, short-lived, made for one nonce. */
export interface ProviderCredential {
  readonly provider: Exclude<ProviderId, 'anonymous'>;
  readonly token: string;
  readonly nonce?: string;
}

export interface Accounts {
  readonly currentUser: AccountUser;
  /** The latest user first, then one value per sign-in, sign-out, linking and profile change. */
  readonly users: Observable<AccountUser>;
  signInAnonymously(): Promise<AccountUser>;
  /** Opens the provider's own sign-in page; undefined when the player changed their mind. */
  askProvider(provider: ProviderCredential['provider']): Promise<ProviderCredential | undefined>;
  signInWithCredential(credential: ProviderCredential): Promise<AccountUser & { readonly isNew: boolean }>;
  linkWithCredential(credential: ProviderCredential): Promise<AccountUser>;
  /** What the provider calls the friends of the signed-in player; empty without that provider. */
  friendIds(provider: ProviderCredential['provider']): Promise<readonly string[]>;
  updateDisplayName(name: string): Promise<void>;
  signOut(): Promise<void>;
}

/** Small live nodes for who is online. Times are integers of milliseconds. */
export interface Presence {
  setNode(path: readonly string[], value: StoredMap): Promise<void>;
  /** Carried out by the server when this client's connection drops. */
  onDisconnectUpdate(path: readonly string[], value: StoredMap): Promise<void>;
  cancelOnDisconnect(path: readonly string[]): Promise<void>;
  watchNode(path: readonly string[], onValue: (value: StoredMap | undefined) => void): Release;
  /** True while the line to the backend stands; the latest value first. */
  readonly connected: Observable<boolean>;
  goOffline(): void;
  goOnline(): void;
}

/** Stands for the server's clock inside a presence node. */
export const presenceServerTime: StoredMap = { '.sv': 'timestamp' };

export interface Functions {
  /** Answers within 60 s or fails with a `BackendError`. Who calls is known from the sign-in. */
  call(name: string, data?: unknown): Promise<unknown>;
}

export interface Files {
  /** Paths are kept to the letter. Resolves when the file is stored. */
  upload(
    path: string,
    bytes: Uint8Array,
    meta: { contentType: string; cacheControl?: string },
  ): Promise<void>;
  /** Fails with `not-found` when there is no such file. */
  downloadUrl(path: string): Promise<string>;
}

export interface Config {
  setDefaults(values: Readonly<Record<string, string | number | boolean>>): void;
  /** Fetches and keeps values aside; they count only after `activate`. */
  fetch(options?: { timeout?: number; minimumInterval?: number }): Promise<void>;
  activate(): Promise<boolean>;
  keys(): string[];
  /** "" for an unknown key. */
  getText(key: string): string;
  /** Keys that changed on the server. */
  readonly updates: Observable<readonly string[]>;
}

export interface PushMessage {
  readonly title?: string;
  readonly body?: string;
  readonly data: Readonly<Record<string, string>>;
}

/** `unavailable`: this place has no notifications at all. */
export type PermissionStatus = 'granted' | 'denied' | 'undetermined' | 'unavailable';

/** Whether the system shows the game's notifications. */
export interface SystemNotifications {
  permission(): Promise<PermissionStatus>;
  requestPermission(): Promise<PermissionStatus>;
}

export interface Messages extends SystemNotifications {
  token(): Promise<string | undefined>;
  /** The message whose tap started the app; answered once per start. */
  initialMessage(): Promise<PushMessage | undefined>;
  readonly received: Observable<PushMessage>;
}

/** The backend's own event log, where analytics, attribution and ads are written. */
export interface EventLog {
  write(destination: string, name: string, properties?: Readonly<Record<string, unknown>>): void;
}

/** All that the game asks of a backend. */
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
