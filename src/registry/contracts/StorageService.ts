import { serviceKey } from '../Registry';

/** Pictures in the backend's file storage, all of them PNG. */
export interface StorageService {
  uploadPng(path: string, png: Uint8Array): Promise<boolean>;
  /** Remembered per path until something is uploaded there. Fails when there is no such file. */
  downloadUrlCached(path: string): Promise<string>;
  /** Asks for the address anew next time: somebody else may have replaced the picture. */
  forgetUrl(path: string): void;
}
export const StorageService = serviceKey<StorageService>('StorageService');
