import type { Database } from 'better-sqlite3';
import type { StoredMap } from '../src/backend/Documents';
import { fromText, toText } from '../src/backend/shared/values';
import { Timestamp } from '../src/backend/Timestamp';
import { attempt } from './attempt';
import { isRobot } from './robots/robotList';

/** Updates data of an older release. Runs before any service opens its tables. */
type Step = (database: Database) => void;

/**
 * Only append to this list, since databases store how many steps they have taken. New tables and indexes need no
 * step, since services create their own, and neither do new fields with a default value.
 */
const steps: readonly Step[] = [
  restartDeletionRequests,
  listOlderPlayers,
  planRobotMoves,
  countUsedUpCanvases,
];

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
  forEach(database, 'deletion_requests', (id, request) =>
    put(database, 'deletion_requests', id, { ...request, askedAt: Timestamp.now() }),
  );
}

/** Earlier releases added players to the search list only when their name changed. */
function listOlderPlayers(database: Database): void {
  forEach(database, 'users', (id, { display_name }) => {
    if (display_name) put(database, 'player_search', id, { name: String(display_name).toLowerCase() });
  });
}

/** Earlier releases kept the robots' plans in memory. Plans all moves at once; those that aren't due do nothing. */
function planRobotMoves(database: Database): void {
  const hasRobot = (...lists: unknown[]) => lists.flat().some((id) => typeof id === 'string' && isRobot(id));
  const plan = (kind: string, id: string) =>
    put(database, `robots/${kind}/plans`, id, { at: Timestamp.now() });
  forEach(database, 'games_v1', (id, { players, status }) => {
    if (status === 'active' && hasRobot(players)) plan('games', id);
  });
  forEach(database, 'groups', (id, { memberIds, invitedIds }) => {
    if (hasRobot(memberIds, invitedIds)) plan('canvases', id);
  });
}

/** Earlier releases counted drawings and guesses only on the canvases, so phones read also those that are used up. */
function countUsedUpCanvases(database: Database): void {
  forEach(database, 'groups', (id, group) => {
    let [drawings, guessSuccess] = [0, 0];
    forEach(database, `groups/${id}/slots`, (_, { expired, drawCount, guessCount }) => {
      if (!expired) return;
      drawings += Number(drawCount ?? 0);
      guessSuccess += Number(guessCount ?? 0);
    });
    put(database, 'groups', id, {
      ...group,
      stats: { ...(group.stats as StoredMap), drawings, guessSuccess },
    });
  });
}

/** Calls `change` for each document of a collection. Skips those that fail. */
function forEach(
  database: Database,
  collection: string,
  change: (id: string, data: StoredMap) => void,
): void {
  const ids = database.prepare<[string], string>('SELECT id FROM documents WHERE collection = ?').pluck();
  const read = database
    .prepare<[string, string], string>('SELECT data FROM documents WHERE collection = ? AND id = ?')
    .pluck();
  for (const id of ids.all(collection)) {
    attempt(`Updating ${collection}/${id}`, () =>
      change(id, fromText(read.get(collection, id)!) as StoredMap),
    );
  }
}

/** Stores a document. Its version is the highest one, as that of the last written document always is. */
function put(database: Database, collection: string, id: string, data: StoredMap): void {
  database
    .prepare(
      `INSERT OR REPLACE INTO documents (collection, id, version, data)
       SELECT ?, ?, version, ? FROM documents ORDER BY rowid DESC LIMIT 1`,
    )
    .run(collection, id, toText(data));
}
