import type { Timestamp } from '../../../src/backend/Timestamp';
import { collectionPath, documentPath } from '../../../src/records/documentPath';
import { presentGoalShape } from '../../../src/records/groups/Quest';
import { where } from '../../../src/records/where';
import type { OpenCommit } from '../../documents/Commits';
import { dueIds } from '../dueIds';
import type { FunctionScope } from '../Functions';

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

/** Returns the ids of the entries whose time is over. */
export const dueGoals = ({ documents }: FunctionScope, failed: ReadonlySet<string>): string[] =>
  dueIds(
    documents,
    collectionPath('present_goals'),
    where('present_goals', 'dueAt', '<=', documents.now),
    failed,
  );

/** Removes an entry whose time is over, and returns it. */
export function takeDueGoal(documents: OpenCommit, id: string) {
  const path = documentPath('present_goals', id);
  const data = documents.get(path);
  const entry = data && presentGoalShape.read(data);
  if (!entry || entry.dueAt.compare(documents.now) > 0) return undefined;
  documents.delete(path);
  return { ...entry, kind: id.split('.').at(-1) as GoalKind };
}
