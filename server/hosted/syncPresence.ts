import type { StoredMap } from '../../src/backend/Documents';
import { documentPath } from '../../src/records/documentPath';
import { presenceNow, presenceShape } from '../../src/records/UserPresenceData';
import { deletedAccountPath } from './functionScopeFor';
import type { HostedCommits } from './HostedCommits';

/**
 * Copies a player's presence node to the document that other players read. Several changes may be copied at the same
 * time and end in any order, so this goes on until the node is still the same after it was copied.
 */
export async function syncPresence(
  commits: HostedCommits,
  playerId: string,
  readNode: () => Promise<StoredMap | undefined>,
): Promise<void> {
  let copied: string | undefined;
  for (;;) {
    const node = await readNode();
    // Deleted accounts have no node.
    if (!node) return;
    const status = node.status === 'online' ? 'online' : 'offline';
    if (status === copied) return;
    const { answer: isGone } = await commits.run(({ commit }) => {
      if (commit.get(deletedAccountPath(playerId))) return true;
      commit.set(documentPath('presence', playerId), presenceShape.write(presenceNow(status)));
      return false;
    });
    // A phone was still connected when the account was deleted, and has created the node again.
    if (isGone) return commits.game.project.dismiss(playerId);
    copied = status;
  }
}
