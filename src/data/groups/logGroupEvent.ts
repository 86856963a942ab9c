import type { Group } from '../../records/groups/Group';
import type { TrackingEvent } from '../../records/tracking';
import type { AppAnalytics, EventProperties } from '../../registry/contracts/AppAnalytics';

/** Logs nothing if the group isn't known. */
export type LogGroupEvent = (event: TrackingEvent, group: Group | undefined, more?: EventProperties) => void;

export const logGroupEvent =
  (analytics: Pick<AppAnalytics, 'logEvent'>): LogGroupEvent =>
  (event, group, more) => {
    if (group) analytics.logEvent(event, { group_id: group.id, type: group.type, ...more });
  };
