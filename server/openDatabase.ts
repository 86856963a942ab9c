import { existsSync, statSync } from 'node:fs';
import { join } from 'node:path';
import SQLite, { type Database } from 'better-sqlite3';

export function openDatabase(dataDir: string | undefined): Database {
  const path = dataDir ? databasePath(dataDir) : ':memory:';
  if (existsSync(path) && statSync(path).size === 0) {
    throw new Error(`Nothing is left in "${path}", where all players' data should be. ${wayOut}`);
  }
  const database = new SQLite(path);
  database.pragma('journal_mode = WAL');
  // In this mode a commit survives a crash of the process, but a power cut may lose the last moments.
  database.pragma('synchronous = NORMAL');
  return database;
}

const databasePath = (dataDir: string) => join(dataDir, 'backend.sqlite');

const wayOut = 'Put a copy of the file in its place, or move it away to begin with an empty game';

/** Returns an error that names the damaged file and what to do. Other errors are returned unchanged. */
export function explainDamage(error: unknown, dataDir: string | undefined): unknown {
  const code = String((error as { code?: unknown }).code);
  if (!dataDir || !/^SQLITE_(CORRUPT|NOTADB)/.test(code)) return error;
  return new Error(`The data in "${databasePath(dataDir)}" is damaged. ${wayOut}`, { cause: error });
}
