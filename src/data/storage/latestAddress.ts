import { isNetworkFailure } from '../../backend/BackendError';
import type { StorageService } from '../../registry/contracts/StorageService';
import { delayMilliseconds } from '../../state/waits';

const attempts = 3;

/**
 * Returns the URL of the picture that is stored at this path now; "" if there is none. Retries after network errors.
 */
export async function latestAddress(storage: StorageService, path: string): Promise<string> {
  storage.forgetUrl(path);
  for (let attempt = 1; ; attempt++) {
    try {
      return await storage.downloadUrlCached(path);
    } catch (error) {
      if (attempt === attempts || !isNetworkFailure(error)) {
        console.warn(`There is no picture at ${path}`, error);
        return '';
      }
      const wait = 500 * 2 ** attempt * (1 + 0.25 * (2 * Math.random() - 1));
      await delayMilliseconds(wait);
    }
  }
}
