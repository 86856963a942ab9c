import type { Timestamp } from '../../../src/backend/Timestamp';
import { collectionPath, documentPath } from '../../../src/records/documentPath';
import { presentGoalShape } from '../../../src/records/groups/Quest';
import { where } from '../../../src/records/where';
import { attempt } from '../../attempt';
import type { OpenCommit } from '../../documents/Commits';

export type GoalKind = 'quest' | 'weeklyRace';

const pathOf = (groupId: string, kind: GoalKind) => documentPath('present_goals', `${groupId}.${kind}`);

/** Returns the id of the group's current quest or race. */
export function presentGoal(documents: OpenCommit, groupId: string, kind: GoalKind): string | undefined {
  const data = documents.get(pathOf(groupId, kind));
  return data && presentGoalShape.read(data).goalId;
}

export function setPresentGoal(
  documents: OpenCommit,
  groupId: string,
  kind: GoalKind,
  goal: { readonly goalId: string; readonly dueAt: Timestamp } | undefined,
): void {
  if (goal) documents.set(pathOf(groupId, kind), presentGoalShape.write({ groupId, ...goal }));
  else documents.delete(pathOf(groupId, kind));
}

const maxAtOnce = 100;

/**
 * Ends quests and races whose time is over. Reads only those, so the cost doesn't grow with the number of groups. A
 * deleted group has an entry that clears it when its last reward expires.
 */
export function endGoals(
  documents: OpenCommit,
  end: (kind: GoalKind, groupId: string, goalId: string) => void,
  clear: (groupId: string) => void,
): void {
  const due = documents.query({
    collection: collectionPath('present_goals'),
    where: [where('present_goals', 'dueAt', '<=', documents.now)],
    orderBy: [{ field: ['dueAt'] }],
    limit: maxAtOnce,
  });
  for (const { id, path, data } of due) {
    const { groupId, goalId } = presentGoalShape.read(data);
    documents.delete(path);
    const hasGroup = documents.get(documentPath('groups', groupId)) !== undefined;
    attempt(`Ending ${id}`, () =>
      hasGroup ? end(id.split('.').at(-1) as GoalKind, groupId, goalId) : clear(groupId),
    );
  }
}
