import type { Timestamp } from '../backend/Timestamp';
import { isUpcoming } from '../data/events/eventRules';
import type { EventRecord } from '../records/events/EventRecord';
import { largestUnit } from '../ui/text';

/** Returns a text such as "Ends in 3 days", in the largest unit that is at least one. */
export function eventCountdownText(event: Pick<EventRecord, 'start' | 'end'>, now: Timestamp): string {
  const isComing = isUpcoming(event, now);
  const span = (isComing ? event.start : event.end).toMillis() - now.toMillis();
  const [count, unit] = largestUnit(span, 'minute');
  return `${isComing ? 'Starts' : 'Ends'} in ${count} ${unit}${count > 1 ? 's' : ''}`;
}
