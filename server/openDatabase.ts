import { existsSync, statSync } from 'node:fs';
import { join } from 'node:path';
import SQLite, { type Database } from 'better-sqlite3';

export function openDatabase(dataDir: string | undefined): Database {
  const path = dataDir ? join(dataDir, 'backend.sqlite') : ':memory:';
  if (existsSync(path) && statSync(path).size === 0) {
    throw Object.assign(new Error('The file is empty'), { code: 'SQLITE_NOTADB' });
  }
  const database = new SQLite(path);
  database.pragma('journal_mode = WAL');
  // In this mode a commit survives a crash of the process, but a power cut may lose the last moments.
  database.pragma('synchronous = NORMAL');
  return database;
}
