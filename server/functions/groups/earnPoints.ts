import { increment } from '../../../src/backend/Documents';
import type { OpenCommit } from '../../documents/Commits';
import { changeMember } from './canvasDocuments';
import { countForQuest } from './quests';
import { countForRace } from './races';

/** Adds points that a member has earned to the member, the quest and the weekly race. Returns the id of the race. */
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
