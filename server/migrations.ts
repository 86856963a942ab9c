import type { Database } from 'better-sqlite3';
import type { StoredMap } from '../src/backend/Documents';
import { fromText, toText } from '../src/backend/shared/values';
import { Timestamp } from '../src/backend/Timestamp';
import { attempt } from './attempt';

/** Updates data of an older release. Runs before any service opens its tables. */
type Step = (database: Database) => void;

/**
 * Only append to this list, since databases store how many steps they have taken. New tables and indexes need no
 * step, since services create their own, and neither do new fields with a default value.
 */
const steps: readonly Step[] = [restartDeletionRequests];

/** Runs all steps that the database hasn't taken yet. A new database needs none. */
export function migrateDatabase(database: Database, all: readonly Step[] = steps): void {
  const taken = database.pragma('user_version', { simple: true }) as number;
  if (taken > all.length) {
    throw new Error(
      'A newer release of the game has written this data. Start that one, or choose another DATA_DIR',
    );
  }
  if (taken === all.length) return;
  database.transaction(() => {
    const isNew = !database.prepare('SELECT 1 FROM sqlite_master').get();
    if (!isNew) for (const step of all.slice(taken)) step(database);
    database.pragma(`user_version = ${all.length}`);
  })();
}

/**
 * Earlier releases never deleted accounts. Sets old requests to the current time, so that their players can still
 * withdraw them.
 */
function restartDeletionRequests(database: Database): void {
  const change = database.prepare('UPDATE documents SET data = ? WHERE collection = ? AND id = ?');
  const requests = database
    .prepare<[string], { id: string; data: string }>('SELECT id, data FROM documents WHERE collection = ?')
    .all('deletion_requests');
  for (const { id, data } of requests) {
    attempt(`Restarting the deletion request of ${id}`, () => {
      const request = { ...(fromText(data) as StoredMap), askedAt: Timestamp.now() };
      change.run(toText(request), 'deletion_requests', id);
    });
  }
}
