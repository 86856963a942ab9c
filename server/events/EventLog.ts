import type { Database } from 'better-sqlite3';

export interface LoggedEvent {
  readonly at: number;
  readonly player: string;
  readonly destination: string;
  readonly name: string;
  readonly properties: string;
}

/** Stores the game's events for analytics, attribution and ads. `npm run events` prints them. */
export class EventLog {
  private readonly insert;
  private readonly latest;
  private readonly own;
  private readonly remove;
  private readonly removeOld;

  constructor(database: Database) {
    database.exec(`
      CREATE TABLE IF NOT EXISTS events (
        at INTEGER NOT NULL, player TEXT NOT NULL, destination TEXT NOT NULL, name TEXT NOT NULL,
        properties TEXT NOT NULL
      );
      CREATE INDEX IF NOT EXISTS events_by_player ON events (player);
      CREATE INDEX IF NOT EXISTS events_by_time ON events (at);
    `);
    this.insert = database.prepare(
      'INSERT INTO events (at, player, destination, name, properties) VALUES (?, ?, ?, ?, ?)',
    );
    this.latest = database.prepare<[number], LoggedEvent>(
      'SELECT * FROM (SELECT rowid, * FROM events ORDER BY rowid DESC LIMIT ?) ORDER BY rowid',
    );
    this.own = database.prepare<[string, number, number], LoggedEvent & { rowid: number }>(
      'SELECT rowid, * FROM events WHERE player = ? AND rowid > ? ORDER BY rowid LIMIT ?',
    );
    this.removeOld = database.prepare<[number]>('DELETE FROM events WHERE at < ?');
    this.remove = database.prepare<[string]>('DELETE FROM events WHERE player = ?');
  }

  /** Returns the player's events after the one with the number `after`, oldest first, with their numbers. */
  copyOf(playerId: string, most: number, after = 0): Array<readonly [number: number, event: LoggedEvent]> {
    return this.own.all(playerId, after, most).map(({ rowid, ...event }) => [rowid, event]);
  }

  forget(playerId: string): void {
    this.remove.run(playerId);
  }

  forgetBefore(time: number): void {
    this.removeOld.run(time);
  }

  write(event: LoggedEvent): void {
    this.insert.run(event.at, event.player, event.destination, event.name, event.properties);
  }

  read(count: number): LoggedEvent[] {
    return this.latest.all(count);
  }
}
