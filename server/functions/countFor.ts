import { increment, type StoredValue } from '../../src/backend/Documents';
import { documentPath } from '../../src/records/documentPath';
import type { StatsData } from '../../src/records/StatsData';
import type { OpenCommit } from '../documents/Commits';
import { isRobot } from '../robots/robotList';

/**
 * Increments a counter in the player's statistics. Those of robots never change: all games with one would write to the
 * same document.
 */
export function countFor(
  documents: OpenCommit,
  playerId: StoredValue | undefined,
  counter: keyof StatsData,
): void {
  if (typeof playerId !== 'string' || isRobot(playerId) || !documents.get(documentPath('users', playerId)))
    return;
  documents.update(documentPath('users', playerId), { stats: { [counter]: increment(1) } });
}
