import type { DocumentPath } from '../../../src/backend/Documents';
import { Timestamp } from '../../../src/backend/Timestamp';
import { type Goal, hasOpenReward, rewardExpiry } from '../../../src/data/groups/goalRules';
import { documentPath } from '../../../src/records/documentPath';
import { questShape, weeklyRaceShape } from '../../../src/records/groups/Quest';
import type { OpenCommit } from '../../documents/Commits';
import type { StoredDocument } from '../../documents/DocumentSource';
import { collectionName } from '../../documents/DocumentStore';
import { readable } from '../../documents/rules/readable';
import { setPresentGoal } from './presentGoals';

function goalIn({ path, data }: StoredDocument): Goal | undefined {
  const collection = collectionName(path);
  if (collection === 'groups/quest') return readable(() => questShape.read(data));
  return collection === 'groups/weeklyRace' ? readable(() => weeklyRaceShape.read(data)) : undefined;
}

const isWithin = (path: DocumentPath, outer: DocumentPath): boolean =>
  outer.every((part, at) => path[at] === part);

/**
 * Deletes everything below a deleted group. Quests and races with uncollected rewards stay until these expire; then
 * this runs again.
 */
export function clearGroup(documents: OpenCommit, groupId: string): void {
  const below = documents.below(documentPath('groups', groupId));
  const now = documents.now.toMillis();
  const open = below.flatMap((document) => {
    const goal = goalIn(document);
    const isOpen = goal && hasOpenReward(goal) && rewardExpiry(goal) > now;
    return isOpen ? [{ path: document.path, expiry: rewardExpiry(goal) }] : [];
  });
  for (const { path } of below) {
    if (!open.some((goal) => isWithin(path, goal.path))) documents.delete(path);
  }
  const last = open.toSorted((one, other) => other.expiry - one.expiry)[0];
  setPresentGoal(documents, groupId, 'weeklyRace', undefined);
  setPresentGoal(
    documents,
    groupId,
    'quest',
    last && { goalId: last.path.at(-1)!, dueAt: Timestamp.fromMillis(last.expiry) },
  );
}
