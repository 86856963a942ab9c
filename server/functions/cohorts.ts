import type { StoredMap, StoredValue } from '../../src/backend/Documents';
import { Timestamp } from '../../src/backend/Timestamp';
import { collectionPath, documentPath } from '../../src/records/documentPath';
import { type PlayerCohort, playerCohortShape } from '../../src/records/PlayerCohort';
import type { FunctionScope, FunctionTopic, Reacting } from './Functions';

const day = 24 * 3_600_000;
const newFor = 7 * day;
const lapsedAfter = 14 * day;
const asTime = (value: StoredValue | undefined) => (value instanceof Timestamp ? value.toMillis() : 0);

/** Groups players by how long and how much they have been playing, which decides how the game treats them. */
function cohortOf({ documents }: FunctionScope, user: StoredMap, id: string): PlayerCohort {
  const now = documents.now.toMillis();
  const age = now - asTime(user.created_at);
  const absence = now - asTime(documents.get(documentPath('presence', id))?.last_seen);
  const { drawings = 0, guessing = 0 } = (user.stats ?? {}) as StoredMap;
  const turnsADay = (Number(drawings) + Number(guessing)) / Math.max(age / day, 1);
  const level = turnsADay >= 10 ? 'high' : turnsADay >= 3 ? 'medium' : 'low';
  const stays = absence > lapsedAfter ? 'lapsed' : 'current';
  return { retention: age < newFor ? 'newPlayer' : stays, activity: level, engagement: level };
}

/** Writes only changes, since the player's phone watches the document. */
function updateCohort(scope: FunctionScope, user: StoredMap, id: string): void {
  const path = documentPath('player_cohorts', id);
  const cohort = playerCohortShape.write(cohortOf(scope, user, id));
  const before: Readonly<Record<string, unknown>> | undefined = scope.documents.get(path);
  if (Object.entries(cohort).some(([key, value]) => before?.[key] !== value))
    scope.documents.set(path, cohort);
}

/** Gives a new player a cohort at once and not with the next run of the job. */
function greetNewcomer({ path, before, after, ...scope }: Reacting<'users'>): void {
  if (!before && after) updateCohort(scope, after, path[1]!);
}

export const cohorts: FunctionTopic = {
  reactions: [{ on: 'users', run: greetNewcomer }],
  jobs: [
    {
      name: 'sort players into cohorts',
      everySeconds: 6 * 3600,
      each: collectionPath('users'),
      run: (scope, { id, data }) => updateCohort(scope, data, id),
    },
  ],
};
