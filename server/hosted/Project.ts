import type { AccountUser, ProviderId, PushMessage } from '../../src/backend/Backend';

export interface FileToStore {
  readonly contentType: string;
  readonly cacheControl: string;
  readonly bytes: Uint8Array;
}

export interface AccountCopy extends AccountUser {
  readonly identities: Array<{ provider: string; subject: string; name: string; friends: string[] }>;
}

/** What the hosted project does for the game's functions beside keeping documents. */
export interface Project {
  playersOf(provider: ProviderId, subjects: readonly string[]): Promise<Readonly<Record<string, string>>>;
  copyOf(playerId: string): Promise<AccountCopy>;
  deleteAccount(playerId: string): Promise<void>;
  /** Takes the player off every phone. */
  dismiss(playerId: string): Promise<void>;
  notify(playerId: string, message: PushMessage): Promise<void>;
  /** Tells every phone values of the remote configuration. */
  publish(values: Readonly<Record<string, unknown>>): Promise<void>;
  /** Whoever knows the key may read the file. */
  storeFile(path: string, key: string, file: FileToStore): Promise<void>;
  removeFile(path: string): Promise<void>;
  addressOf(path: string, key: string): string;
}
