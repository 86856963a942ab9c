import type { EventEntry } from '../records/events/EventRecord';
import type { TrackingEvent } from '../records/tracking';
import { AppAnalytics, type EventProperties } from '../registry/contracts/AppAnalytics';
import { service } from '../registry/services';

/** Properties of a level for analytics, where levels are counted from 0. */
export const levelProperties = ({ event, progress }: EventEntry): EventProperties => ({
  event_id: event.id,
  event_type: event.type,
  level: progress.level,
});

export function logLevelEvent(name: TrackingEvent, entry: EventEntry, about: EventProperties): void {
  service(AppAnalytics).logEvent(name, { ...levelProperties(entry), ...about });
}
