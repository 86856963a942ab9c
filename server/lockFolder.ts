import { join } from 'node:path';
import SQLite from 'better-sqlite3';
import type { Release } from '../src/state/Disposer';

/** Milliseconds to wait for another server that is just stopping. */
const lockTimeout = 3000;

/**
 * Locks the data folder, so that no second backend uses it: both would give the same versions to different writes,
 * and lose some. The system releases the lock when the process ends, even after a crash.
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
