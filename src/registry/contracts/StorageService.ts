import { serviceKey } from '../Registry';

/** Pictures in the backend's file storage, all of them PNG. */
export interface StorageService {
  /**
   * Without a connection it is tried again for `patience` milliseconds, unless a newer file for this path comes first.
   * Before each try, `isReplaced` may tell of one from another phone. Returns false if it failed.
   */
  uploadPng(
    path: string,
    png: Uint8Array,
    patience?: number,
    isReplaced?: () => Promise<boolean>,
  ): Promise<boolean>;
  /**
   * Returns the address of a file, which is cached until a new file is uploaded to the path. Fails if there is no
   * such file.
   */
  downloadUrlCached(path: string): Promise<string>;
  /** Removes an address from the cache, since another player may have replaced the picture. */
  forgetUrl(path: string): void;
}
export const StorageService = serviceKey<StorageService>('StorageService');
