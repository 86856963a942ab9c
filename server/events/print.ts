import { existsSync } from 'node:fs';
import { join } from 'node:path';
import SQLite from 'better-sqlite3';
import { EventLog } from './EventLog';

/** Prints the latest events, oldest first. The argument is their number. */

// `head` and the like close the output when they have seen enough.
process.stdout.on('error', () => process.exit());
const path = join(process.env.DATA_DIR ?? '.data', 'backend.sqlite');
const events = existsSync(path) ? new EventLog(new SQLite(path)).read(Number(process.argv[2] ?? 200)) : [];
for (const { at, player, destination, name, properties } of events) {
  console.log([new Date(at).toISOString(), player || '-', destination, name, properties].join('  '));
}
if (events.length === 0) console.log(`No events yet in ${path}`);
