import { join } from 'node:path';
import SQLite from 'better-sqlite3';
import type { Release } from '../src/state/Disposer';

/** One that is just being stopped may still need a moment. */
const lockTimeout = 3000;

/**
 * Keeps a second backend away from the folder: two would give the same versions to different writes and lose some.
 * The system itself lets go of the lock when the process ends, however that happens.
 */
export function lockFolder(dataDir: string): Release {
  const lock = new SQLite(join(dataDir, 'backend.lock'), { timeout: lockTimeout });
  try {
    lock.exec('BEGIN EXCLUSIVE');
  } catch (error) {
    lock.close();
    if ((error as { code?: string }).code !== 'SQLITE_BUSY') throw error;
    throw new Error(
      `Another Scrawlix Me is running with the folder "${dataDir}". Close it first, or give this one a folder ` +
        'and a port of its own: DATA_DIR=.data2 PORT=8080 npm start',
    );
  }
  return () => lock.close();
}
