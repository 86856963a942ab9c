import type { StoredMap } from '../backend/Documents';
import {
  type ActivityCohort,
  activityCohorts,
  type EngagementCohort,
  engagementCohorts,
  type RetentionCohort,
  retentionCohorts,
} from './enumerations';
import type { Fields } from './fields';
import { decodeStoredEnum } from './storedEnum';

/** The groups of players that the backend counts this one among; home orders its cards by them. */
export interface PlayerCohort {
  readonly retention: RetentionCohort;
  readonly activity: ActivityCohort;
  readonly engagement: EngagementCohort;
}

export const unknownCohort: PlayerCohort = {
  retention: 'undefined',
  activity: 'undefined',
  engagement: 'undefined',
};

export function readPlayerCohort(fields: Fields): PlayerCohort {
  return {
    retention: decodeStoredEnum<RetentionCohort>(retentionCohorts, fields.retention),
    activity: decodeStoredEnum<ActivityCohort>(activityCohorts, fields.activity),
    engagement: decodeStoredEnum<EngagementCohort>(engagementCohorts, fields.engagement),
  };
}

export function playerCohortToJson(cohort: PlayerCohort): StoredMap {
  return {
    retention: retentionCohorts[cohort.retention],
    activity: cohort.activity,
    engagement: cohort.engagement,
  };
}
