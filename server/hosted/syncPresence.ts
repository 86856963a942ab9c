import type { StoredMap } from '../../src/backend/Documents';
import { documentPath } from '../../src/records/documentPath';
import { presenceNow, presenceShape } from '../../src/records/UserPresenceData';
import { deletedAccountPath } from './functionScopeFor';
import type { HostedCommits } from './HostedCommits';

/** Players are found by a document that says what their node says. */
export async function syncPresence(
  commits: HostedCommits,
  playerId: string,
  node: StoredMap | undefined,
): Promise<void> {
  // Whoever deleted their account has none.
  if (!node) return;
  const status = node.status === 'online' ? 'online' : 'offline';
  const { answer: isGone } = await commits.run(({ commit }) => {
    if (commit.get(deletedAccountPath(playerId))) return true;
    commit.set(documentPath('presence', playerId), presenceShape.write(presenceNow(status)));
    return false;
  });
  // Their phone was still there, and has said goodbye only now.
  if (isGone) await commits.game.project.dismiss(playerId);
}
