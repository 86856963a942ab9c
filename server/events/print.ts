import { existsSync } from 'node:fs';
import { join } from 'node:path';
import SQLite from 'better-sqlite3';
import { EventLog } from './EventLog';

/** Prints the latest events, oldest first. The argument is their number. */
const path = join(process.env.DATA_DIR ?? '.data', 'backend.sqlite');
if (existsSync(path)) {
  const database = new SQLite(path);
  for (const event of new EventLog(database).read(Number(process.argv[2] ?? 200))) {
    const { at, player, destination, name, properties } = event;
    console.log([new Date(at).toISOString(), player || '-', destination, name, properties].join('  '));
  }
  database.close();
} else {
  console.log('No events yet: the backend has not run here.');
}
