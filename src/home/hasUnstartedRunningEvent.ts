import type { Timestamp } from '../backend/Timestamp';
import type { TimedEvent } from '../registry/contracts/EventsService';

/** Newcomers are left in peace. */
const firstLevel = 3;

/** Whether there is something going on that the player has not tried. */
export function hasUnstartedRunningEvent(
  level: number,
  events: readonly TimedEvent[],
  now: Timestamp,
): boolean {
  if (level < firstLevel) return false;
  return events.some(
    ({ start, end, isStarted }) => !isStarted && start.compare(now) <= 0 && end.compare(now) > 0,
  );
}
