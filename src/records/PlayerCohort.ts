import { activityCohorts, engagementCohorts, retentionCohorts } from './enumerations';
import { oneOf, type RecordOf, shape } from './shape';

/** Groups to which the backend assigns a player by their activity. Home orders its cards by them. */
export const playerCohortShape = shape({
  retention: oneOf(retentionCohorts),
  activity: oneOf(activityCohorts),
  engagement: oneOf(engagementCohorts),
});
export type PlayerCohort = RecordOf<typeof playerCohortShape>;

export const unknownCohort: PlayerCohort = {
  retention: 'undefined',
  activity: 'undefined',
  engagement: 'undefined',
};
