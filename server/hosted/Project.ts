import type { AccountUser, ProviderId, PushMessage } from '../../src/backend/Backend';

export interface FileToStore {
  readonly contentType: string;
  readonly cacheControl: string;
  readonly bytes: Uint8Array;
}

export interface AccountCopy extends AccountUser {
  readonly identities: Array<{ provider: string; subject: string; name: string; friends: string[] }>;
}

/** Services of the hosted project that the game's functions use, apart from documents. */
export interface Project {
  playersOf(provider: ProviderId, subjects: readonly string[]): Promise<Readonly<Record<string, string>>>;
  copyOf(playerId: string): Promise<AccountCopy>;
  deleteAccount(playerId: string): Promise<void>;
  /** Signs the player out on all phones. */
  dismiss(playerId: string): Promise<void>;
  notify(playerId: string, message: PushMessage): Promise<void>;
  /** Sets values of the remote configuration. */
  publish(values: Readonly<Record<string, unknown>>): Promise<void>;
  /** Stores a file that can be read by anyone with the key. */
  storeFile(path: string, key: string, file: FileToStore): Promise<void>;
  removeFile(path: string): Promise<void>;
  addressOf(path: string, key: string): string;
}
