import type { CollectionPath, DocumentPath } from '../../../src/backend/Documents';
import { Timestamp } from '../../../src/backend/Timestamp';
import { type Goal, hasOpenReward, rewardExpiry } from '../../../src/data/groups/goalRules';
import { collectionPath, documentPath } from '../../../src/records/documentPath';
import { questShape, weeklyRaceShape } from '../../../src/records/groups/Quest';
import { where } from '../../../src/records/where';
import { day } from '../../../src/state/durations';
import type { OpenCommit } from '../../documents/Commits';
import { readable } from '../../documents/rules/readable';
import { setPresentGoal } from './presentGoals';

/** Documents deleted at once. A group may have a hundred thousand messages. */
const maxAtOnce = 400;
/**
 * Milliseconds after which even the longest quest has ended and its rewards have expired. Goals end late if the backend
 * was off.
 */
const oldestOpen = 40 * day;

interface OpenGoal {
  readonly path: DocumentPath;
  readonly expiry: number;
}

/** Returns the group's quests and races with rewards that players can still collect. */
function openGoals(documents: OpenCommit, groupId: string): OpenGoal[] {
  const now = documents.now.toMillis();
  const since = Timestamp.fromMillis(now - oldestOpen);
  const open = (collection: CollectionPath, read: (data: object) => Goal) =>
    documents
      .query({ collection, where: [where('groups/quest', 'startTime', '>', since)] })
      .flatMap(({ path, data }) => {
        const goal = readable(() => read(data));
        const isOpen = goal && hasOpenReward(goal) && rewardExpiry(goal) > now;
        return isOpen ? [{ path, expiry: rewardExpiry(goal) }] : [];
      });
  return [
    ...open(collectionPath('groups/quest', groupId), questShape.read),
    ...open(collectionPath('groups/weeklyRace', groupId), weeklyRaceShape.read),
  ];
}

const isWithin = (path: DocumentPath, outer: DocumentPath): boolean =>
  outer.every((part, at) => path[at] === part);

/**
 * Deletes everything below a deleted group, one part per call: it plans its next call like the end of a quest. Quests
 * and races with uncollected rewards stay until these expire.
 */
export function clearGroup(documents: OpenCommit, groupId: string): void {
  const open = openGoals(documents, groupId);
  const below = documents
    .below(documentPath('groups', groupId), maxAtOnce)
    .filter(({ path }) => !open.some((goal) => isWithin(path, goal.path)));
  for (const { path } of below) documents.delete(path);
  const expiry = below.length > 0 ? documents.now.toMillis() : Math.max(...open.map((goal) => goal.expiry));
  setPresentGoal(documents, groupId, 'weeklyRace', undefined);
  const next = Number.isFinite(expiry) ? { goalId: '', dueAt: Timestamp.fromMillis(expiry) } : undefined;
  setPresentGoal(documents, groupId, 'quest', next);
}
