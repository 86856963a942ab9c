import { catchError, defer, type Observable, of, retry, throwError, timer } from 'rxjs';
import { isNetworkFailure } from '../../backend/BackendError';
import type { StorageService } from '../../registry/contracts/StorageService';

const maxWait = 30_000;

/**
 * Emits the URL of the picture that is stored at this path now; "" if there is none. Without a connection it goes on
 * trying, since those who show the picture may do so for as long as the game is open.
 */
export const latestAddress = (storage: StorageService, path: string): Observable<string> =>
  defer(() => {
    storage.forgetUrl(path);
    return storage.downloadUrlCached(path);
  }).pipe(
    retry({
      delay: (error, attempt) => {
        if (!isNetworkFailure(error)) return throwError(() => error);
        return timer(Math.min(500 * 2 ** attempt, maxWait) * (1 + 0.25 * (2 * Math.random() - 1)));
      },
    }),
    catchError((error) => {
      console.warn(`There is no picture at ${path}`, error);
      return of('');
    }),
  );
