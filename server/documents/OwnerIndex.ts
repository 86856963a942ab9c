import type { Database } from 'better-sqlite3';
import type { DocumentPath, StoredMap } from '../../src/backend/Documents';
import { isStoredMap, valueAt } from '../../src/backend/shared/values';
import type { Owner } from '../../src/records/DocumentKind';

/** Index of all documents by owner, to find those of a player without searching all collections. */
export class OwnerIndex {
  private readonly statements;

  constructor(private readonly database: Database) {
    database.exec(`
      CREATE TABLE IF NOT EXISTS owners (
        player TEXT NOT NULL, collection TEXT NOT NULL, id TEXT NOT NULL,
        PRIMARY KEY (player, collection, id)
      ) WITHOUT ROWID;
    `);
    this.statements = {
      add: database.prepare('INSERT OR IGNORE INTO owners (player, collection, id) VALUES (?, ?, ?)'),
      remove: database.prepare('DELETE FROM owners WHERE player = ? AND collection = ? AND id = ?'),
      list: database.prepare<[string, string, string, number], { collection: string; id: string }>(
        'SELECT collection, id FROM owners WHERE player = ? AND (collection, id) > (?, ?) LIMIT ?',
      ),
    };
  }

  change(owner: Owner | undefined, path: DocumentPath, before?: StoredMap, after?: StoredMap): void {
    const [old, now] = [ownersOf(owner, path, before), ownersOf(owner, path, after)];
    const [collection, id] = [path.slice(0, -1).join('/'), path.at(-1)];
    for (const player of old) if (!now.includes(player)) this.statements.remove.run(player, collection, id);
    for (const player of now) if (!old.includes(player)) this.statements.add.run(player, collection, id);
  }

  pathsOf(playerId: string, most: number, after: DocumentPath = []): DocumentPath[] {
    return this.statements.list
      .all(playerId, after.slice(0, -1).join('/'), after.at(-1) ?? '', most)
      .map(({ collection, id }) => [...collection.split('/'), id]);
  }

  clear(): void {
    this.database.exec('DELETE FROM owners');
  }
}

/** Returns the players that a document belongs to. */
export function ownersOf(
  owner: Owner | undefined,
  path: DocumentPath,
  data: StoredMap | undefined,
): string[] {
  if (!data || !owner || owner === 'nobody') return [];
  if (owner === 'id') return [path.at(-1)!];
  if (owner === 'root') return [path[1]!];
  const named = valueAt(data, owner.field);
  const players = isStoredMap(named) ? Object.keys(named) : Array.isArray(named) ? named : [named];
  return players.filter((player): player is string => typeof player === 'string' && player !== '');
}
