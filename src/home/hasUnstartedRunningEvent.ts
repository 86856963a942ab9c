import type { Timestamp } from '../backend/Timestamp';
import { firstEventLevel, isLive } from '../data/events/eventRules';
import type { EventRecord } from '../records/events/EventRecord';

interface MaybeStarted {
  readonly event: Pick<EventRecord, 'start' | 'end'>;
  readonly isStarted: boolean;
}

/** True if an event is running that the player hasn't started. */
export function hasUnstartedRunningEvent(
  level: number,
  entries: readonly MaybeStarted[],
  now: Timestamp,
): boolean {
  return level >= firstEventLevel && entries.some(({ event, isStarted }) => !isStarted && isLive(event, now));
}
