import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import SQLite from 'better-sqlite3';
import { expect, test } from 'vitest';
import { toText } from '../src/backend/shared/values';
import { Timestamp } from '../src/backend/Timestamp';
import { gameDataToJson, newGameData } from '../src/records/GameData';
import { migrateDatabase } from './migrations';
import { robotList } from './robots/robotList';
import { Services } from './Services';

test("a database takes each step once, a new one takes none, and one of a newer release isn't opened", () => {
  const taken: number[] = [];
  const steps = [1, 2, 3].map((number) => () => void taken.push(number));
  const old = new SQLite(':memory:');
  old.exec('CREATE TABLE documents (id TEXT)');
  migrateDatabase(old, steps.slice(0, 2));
  migrateDatabase(old, steps);
  migrateDatabase(old, steps);
  migrateDatabase(new SQLite(':memory:'), steps);
  expect(taken).toEqual([1, 2, 3]);
  expect(() => migrateDatabase(old, steps.slice(0, 2))).toThrow('newer release');
  // A failed step changes nothing.
  const broken = (database: typeof old) => {
    database.exec('DROP TABLE documents');
    throw new Error('full disk');
  };
  expect(() => migrateDatabase(old, [...steps, broken])).toThrow('full disk');
  expect(old.prepare('SELECT * FROM documents').all()).toEqual([]);
  expect(old.pragma('user_version', { simple: true })).toBe(3);
});

test('the data of the first release can be opened, with all that its players have', () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'first-release-'));
  const old = new SQLite(join(dataDir, 'backend.sqlite'));
  old.exec(`
    CREATE TABLE documents (
      collection TEXT NOT NULL, id TEXT NOT NULL, version INTEGER NOT NULL, data TEXT NOT NULL,
      PRIMARY KEY (collection, id)
    );
    CREATE TABLE fields (
      collection TEXT NOT NULL, field TEXT NOT NULL, value BLOB, id TEXT NOT NULL,
      PRIMARY KEY (collection, field, value, id)
    ) WITHOUT ROWID;
    CREATE TABLE settings (name TEXT PRIMARY KEY, value TEXT NOT NULL);
    INSERT INTO settings VALUES ('indexes', '[["games_v1",[["players"]]]]');
    INSERT INTO fields VALUES ('games_v1', 'players', 'sada', 'g');
  `);
  const insert = old.prepare('INSERT INTO documents VALUES (?, ?, 1, ?)');
  const game = { ...newGameData('ada', 'bob', 'friends'), id: 'g' };
  const stored = { ...gameDataToJson(game), createdAt: new Timestamp(5), updatedAt: new Timestamp(5) };
  insert.run('games_v1', 'g', toText(stored));
  insert.run('deletion_requests', 'bob', toText({ playerId: 'bob', askedAt: new Timestamp(5) }));
  const withRobot = {
    ...gameDataToJson(newGameData('ada', robotList[0]!.id, 'friends')),
    createdAt: new Timestamp(5),
  };
  insert.run('games_v1', 'r', toText({ ...withRobot, updatedAt: new Timestamp(5) }));
  insert.run('users', 'ada', toText({ id: 'ada', name: 'ada', display_name: 'Élodie' }));
  insert.run('groups', 'owls', toText({ memberIds: ['ada'], stats: { drawings: null } }));
  insert.run('groups/owls/slots', 'old', toText({ expired: true, drawCount: 20, guessCount: 12 }));
  insert.run('groups/owls/slots', 'new', toText({ expired: false, drawCount: 3, guessCount: 2 }));
  old.close();

  const services = new Services({ dataDir, refuseUnindexed: true, topics: [] });
  const where = [{ field: ['players'], is: 'array-contains' as const, value: 'ada' }];
  expect(services.store.query({ collection: ['games_v1'], where })).toHaveLength(2);
  expect(services.store.ownedBy('bob').map(({ path }) => path[0])).toEqual(['deletion_requests', 'games_v1']);
  const { askedAt = null } = services.store.get(['deletion_requests', 'bob'])?.data ?? {};
  expect(askedAt instanceof Timestamp && askedAt.seconds).toBeGreaterThan(Date.now() / 1000 - 60);
  expect(services.store.get(['player_search', 'ada'])?.data).toEqual({ name: 'élodie' });
  const plans = services.store.query({ collection: ['robots', 'games', 'plans'] });
  expect(plans.map(({ id }) => id)).toEqual(['r']);
  expect(services.store.get(['groups', 'owls'])?.data.stats).toEqual({ drawings: 20, guessSuccess: 12 });
  services.close();
  rmSync(dataDir, { recursive: true });
});
