import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import SQLite from 'better-sqlite3';
import type { Release } from '../src/state/Disposer';
import { attempt } from './attempt';

/** Milliseconds to wait for another server that is just stopping. */
const lockTimeout = 3000;

/** What starts this server. Only during development the game comes from elsewhere. */
export const startCommand = process.env.GAME_URL ? 'npm run dev' : 'npm start';

/**
 * Locks the data folder, so that no second backend uses it: both would give the same versions to different writes,
 * and lose some. The system releases the lock when the process ends, even after a crash.
 */
export function lockFolder(dataDir: string): Release {
  const owner = join(dataDir, 'backend.pid');
  const lock = new SQLite(join(dataDir, 'backend.lock'), { timeout: lockTimeout });
  try {
    lock.exec('BEGIN EXCLUSIVE');
  } catch (error) {
    lock.close();
    if ((error as { code?: string }).code !== 'SQLITE_BUSY') throw error;
    const holder = existsSync(owner) ? ` (process ${readFileSync(owner, 'utf8')})` : '';
    throw new Error(
      `Another Scrawlix Me${holder} is running with the folder "${dataDir}". Close it first, or give this one a ` +
        `folder and a port of its own: DATA_DIR=.data2 PORT=8080 ${startCommand}`,
    );
  }
  // On a full disk this fails, and the game runs all the same.
  attempt('Noting the process', () => writeFileSync(owner, `${process.pid}`));
  return () => lock.close();
}
