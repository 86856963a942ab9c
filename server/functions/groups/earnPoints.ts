import { increment } from '../../../src/backend/Documents';
import type { OpenCommit } from '../../documents/Commits';
import { changeMember } from './canvasDocuments';

/**
 * Counts what a member has earned for the group, within the write that brought it. Answers the weekly race that
 * counts it too.
 */
export function earnPoints(
  documents: OpenCommit,
  groupId: string,
  playerId: string,
  points: number,
): string | undefined {
  changeMember(documents, groupId, playerId, [[['lifeTimePoints'], increment(points)]]);
  return undefined;
}
