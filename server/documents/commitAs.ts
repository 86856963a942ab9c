import { BackendError } from '../../src/backend/BackendError';
import type { RequestOf } from '../requests';
import type { AccessRules } from './AccessRules';
import type { OpenCommit } from './Commits';

/** A move of the game makes a handful of documents, and each may set much going. */
const maxCreated = 50;
/** How much text one of them may read and write; it holds up everybody else meanwhile. */
const maxText = 16 * 1024 * 1024;

/** Carries out what a player's phone wants written, if nothing that it has read was changed meanwhile. */
export function commitAs(
  player: string,
  { writes, reads }: Pick<RequestOf<'commit'>, 'writes' | 'reads'>,
  commit: OpenCommit,
  rules: AccessRules,
): void {
  const { store } = commit;
  const before = store.worked ?? 0;
  const checkWork = () => {
    if ((store.worked ?? 0) - before > maxText)
      throw new BackendError('resource-exhausted', 'Too much at once');
  };
  for (const [path, version] of reads) {
    const found = store.get(path);
    checkWork();
    rules.checkRead(player, path, found?.data, store);
    if ((found?.version ?? 0) !== version) throw new BackendError('aborted', 'What was read has changed');
  }
  for (const write of writes) {
    // What is wrong tells something about the document, and so does that it was missing: for its readers only.
    const checkMayKnow = () => rules.checkRead(player, write.path, commit.get(write.path), store, 'write');
    try {
      commit.write(write);
      checkWork();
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
