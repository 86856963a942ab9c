import type { StoredMap, StoredValue } from '../../src/backend/Documents';
import { Timestamp } from '../../src/backend/Timestamp';
import { documentPath } from '../../src/records/documentPath';
import { type PlayerCohort, playerCohortShape } from '../../src/records/PlayerCohort';
import { day, hour } from '../../src/state/durations';
import type { FunctionScope, FunctionTopic, Reacting } from './Functions';

const newFor = 7 * day;
const lapsedAfter = 14 * day;
/** Milliseconds of absence after which a player's cohort is determined again. */
const pause = 6 * hour;
const asTime = (value: StoredValue | undefined) => (value instanceof Timestamp ? value.toMillis() : 0);

/** Groups players by how long and how much they have been playing, which decides how the game treats them. */
function cohortOf(now: number, user: StoredMap, lastSeen: number): PlayerCohort {
  const age = now - asTime(user.created_at);
  const absence = now - lastSeen;
  const { drawings = 0, guessing = 0 } = (user.stats ?? {}) as StoredMap;
  const turnsADay = (Number(drawings) + Number(guessing)) / Math.max(age / day, 1);
  const level = turnsADay >= 10 ? 'high' : turnsADay >= 3 ? 'medium' : 'low';
  const stays = absence > lapsedAfter ? 'lapsed' : 'current';
  return { retention: age < newFor ? 'newPlayer' : stays, activity: level, engagement: level };
}

/** Writes only changes, since the player's phone watches the document. */
function updateCohort({ documents }: FunctionScope, user: StoredMap, id: string, lastSeen: number): void {
  const path = documentPath('player_cohorts', id);
  const cohort = playerCohortShape.write(cohortOf(documents.now.toMillis(), user, lastSeen));
  const before: Readonly<Record<string, unknown>> | undefined = documents.get(path);
  if (Object.entries(cohort).some(([key, value]) => before?.[key] !== value)) documents.set(path, cohort);
}

function greetNewcomer({ path, before, after, ...scope }: Reacting<'users'>): void {
  if (!before && after) updateCohort(scope, after, path[1]!, scope.documents.now.toMillis());
}

/** Only players who come back need a new cohort. Sorting all players from time to time would take ever longer. */
function greetAgain({ path, before, after, ...scope }: Reacting<'presence'>): void {
  const lastSeen = asTime(before?.last_seen);
  if (!after || scope.documents.now.toMillis() - lastSeen < pause) return;
  const user = scope.documents.get(documentPath('users', path[1]!));
  if (user) updateCohort(scope, user, path[1]!, lastSeen);
}

export const cohorts: FunctionTopic = {
  reactions: [
    { on: 'users', run: greetNewcomer },
    { on: 'presence', run: greetAgain },
  ],
};
