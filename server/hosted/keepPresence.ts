import type { StoredMap } from '../../src/backend/Documents';
import type { HostedCommits } from './HostedCommits';

/** Players are found by a document that says what their node says. */
export async function keepPresence(
  commits: HostedCommits,
  playerId: string,
  node: StoredMap | undefined,
): Promise<void> {
  // Whoever deleted their account has none.
  if (!node) return;
  const status = node.status === 'online' ? 'online' : 'offline';
  await commits.run(({ commit }) => commit.set(['presence', playerId], { status, last_seen: commit.now }));
}
