import { increment } from '../../../src/backend/Documents';
import type { OpenCommit } from '../../documents/Commits';
import { changeMember } from './canvasDocuments';
import { countForQuest } from './quests';
import { countForRace } from './races';

/**
 * Counts what a member has earned for the group, within the write that brought it. Returns the weekly race that
 * counts it too.
 */
export function earnPoints(
  documents: OpenCommit,
  groupId: string,
  playerId: string,
  points: number,
): string | undefined {
  changeMember(documents, groupId, playerId, { lifeTimePoints: increment(points) });
  countForQuest(documents, groupId, playerId, points);
  return countForRace(documents, groupId, playerId, points);
}
