import type { Database } from 'better-sqlite3';
import type { StoredMap } from '../src/backend/Documents';
import { fromText, toText } from '../src/backend/shared/values';
import { Timestamp } from '../src/backend/Timestamp';
import { attempt } from './attempt';

/** Changes what an older release has left behind; it runs before any service opens its tables. */
type Step = (database: Database) => void;

/**
 * Only ever append: a database remembers how many of the steps it has taken. A table or an index that is merely new
 * needs none, as each service creates its own, and neither does a field that readers have a default for.
 */
const steps: readonly Step[] = [giveTimeToThink];

/** A new database has nothing to change and starts at the last step. */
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

/** Accounts used not to be deleted at all: whoever asked for it long ago gets the whole time from now. */
function giveTimeToThink(database: Database): void {
  const change = database.prepare('UPDATE documents SET data = ? WHERE collection = ? AND id = ?');
  const requests = database
    .prepare<[string], { id: string; data: string }>('SELECT id, data FROM documents WHERE collection = ?')
    .all('deletion_requests');
  for (const { id, data } of requests) {
    attempt(`Giving ${id} time to think`, () => {
      const request = { ...(fromText(data) as StoredMap), askedAt: Timestamp.now() };
      change.run(toText(request), 'deletion_requests', id);
    });
  }
}
