import type { Database } from 'better-sqlite3';
import { BackendError } from '../../src/backend/BackendError';
import { basePath, randomId } from '../../src/backend/shared/protocol';

export interface StoredFile {
  readonly contentType: string;
  readonly cacheControl: string;
  readonly size: number;
}

/**
 * Stores files in the database by path. Paths are never used on the disk, so they can't reach other folders. Files
 * are downloaded from a random URL, which changes with every upload.
 */
export class FileStore {
  private readonly statements;

  constructor(database: Database) {
    database.exec(`
      CREATE TABLE IF NOT EXISTS files (
        path TEXT PRIMARY KEY, address TEXT NOT NULL UNIQUE, player TEXT NOT NULL, contentType TEXT NOT NULL,
        cacheControl TEXT NOT NULL, bytes BLOB NOT NULL
      );
      CREATE INDEX IF NOT EXISTS files_by_player ON files (player);
    `);
    this.statements = {
      put: database.prepare(
        `INSERT OR REPLACE INTO files (path, address, player, contentType, cacheControl, bytes)
         VALUES (?, ?, ?, ?, ?, ?)`,
      ),
      owner: database.prepare<[string], { player: string }>('SELECT player FROM files WHERE path = ?'),
      address: database.prepare<[string], { address: string }>('SELECT address FROM files WHERE path = ?'),
      own: database.prepare<[string, number], { path: string; address: string }>(
        'SELECT path, address FROM files WHERE player = ? LIMIT ?',
      ),
      remove: database.prepare('DELETE FROM files WHERE path = ?'),
      disown: database.prepare("UPDATE files SET player = '' WHERE path = ?"),
      find: database.prepare<[string], StoredFile>(
        'SELECT contentType, cacheControl, length(bytes) AS size FROM files WHERE address = ?',
      ),
      part: database.prepare<[number, number, string], { part: Buffer }>(
        'SELECT substr(bytes, ?, ?) AS part FROM files WHERE address = ?',
      ),
    };
  }

  /** Returns the player's files with the URLs to download them. */
  copyOf(playerId: string): Array<{ path: string; address: string }> {
    return this.statements.own
      .all(playerId, -1)
      .map(({ path, address }) => ({ path, address: `${basePath}/files/${address}` }));
  }

  /**
   * Deletes up to `most` of the player's files. Files that others need stay without an owner. Returns false if there were
   * none.
   */
  forget(playerId: string, most: number, isNeeded: (path: string) => boolean): boolean {
    const files = this.statements.own.all(playerId, most);
    for (const { path } of files) {
      if (isNeeded(path)) this.statements.disown.run(path);
      else this.statements.remove.run(path);
    }
    return files.length > 0;
  }

  remove(path: string): void {
    this.statements.remove.run(path);
  }

  ownerOf(path: string): string | undefined {
    return this.statements.owner.get(path)?.player;
  }

  put(playerId: string, path: string, file: Omit<StoredFile, 'size'> & { readonly bytes: Buffer }): void {
    const { contentType, cacheControl, bytes } = file;
    this.statements.put.run(path, randomId(40), playerId, contentType, cacheControl, bytes);
  }

  addressOf(path: string): string {
    const found = this.statements.address.get(path);
    if (!found) throw new BackendError('not-found', `No file ${path}`);
    return found.address;
  }

  find(address: string): StoredFile | undefined {
    return this.statements.find.get(address);
  }

  /** Returns a part of a file; undefined if the file no longer exists. */
  readPart(address: string, start: number, length: number): Buffer | undefined {
    return this.statements.part.get(start + 1, length, address)?.part;
  }
}
