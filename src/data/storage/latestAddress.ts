import { BackendError } from '../../backend/BackendError';
import type { StorageService } from '../../registry/contracts/StorageService';
import { delayMilliseconds } from '../../state/waits';

const attempts = 3;

/**
 * Where the picture is that lies at this path now; "" when there is none. Tries again when only the connection was bad.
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

function isNetworkFailure(error: unknown): boolean {
  return error instanceof BackendError && ['unavailable', 'deadline-exceeded'].includes(error.code);
}
