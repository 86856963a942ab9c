import { BackendError } from '../../src/backend/BackendError';
import type { RequestOf } from '../requests';
import type { AccessRules } from './AccessRules';
import type { OpenCommit } from './Commits';

/**
 * Most documents that a request may create, since each may trigger many reactions. A move of the game creates a few.
 */
const maxCreated = 50;

/** Stores a player's writes, unless a document that the phone has read was changed in the meantime. */
export function commitAs(
  player: string,
  { writes, reads }: Pick<RequestOf<'commit'>, 'writes' | 'reads'>,
  commit: OpenCommit,
  rules: AccessRules,
): void {
  const { store } = commit;
  for (const [path, version] of reads) {
    const found = store.get(path);
    rules.checkRead(player, path, found?.data, store);
    if ((found?.version ?? 0) !== version) throw new BackendError('aborted', 'What was read has changed');
  }
  for (const write of writes) {
    // Errors tell whether a document exists and what it contains, so only players who may read it get them.
    const checkMayKnow = () => rules.checkRead(player, write.path, commit.get(write.path), store, 'write');
    try {
      commit.write(write, (before, after) => rules.correct(write.path, before, after, commit.now));
    } catch (error) {
      checkMayKnow();
      throw error;
    }
    if (!commit.changes.has(write.path.join('/'))) checkMayKnow();
  }
  const created = [...commit.changes.values()].filter(({ before }) => !before);
  if (created.length > maxCreated) throw new BackendError('resource-exhausted', 'Too much at once');
  rules.checkWrites(player, commit);
}
