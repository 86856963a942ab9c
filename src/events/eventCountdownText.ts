import type { Timestamp } from '../backend/Timestamp';
import { isUpcoming } from '../data/events/eventRules';
import type { EventRecord } from '../records/events/EventRecord';

const minute = 60_000;
const units = [
  { name: 'day', length: 24 * 60 * minute },
  { name: 'hour', length: 60 * minute },
  { name: 'minute', length: minute },
] as const;

/** Returns a text such as "Ends in 3 days", in the largest unit that is at least one. */
export function eventCountdownText(event: Pick<EventRecord, 'start' | 'end'>, now: Timestamp): string {
  const isComing = isUpcoming(event, now);
  const span = (isComing ? event.start : event.end).toMillis() - now.toMillis();
  const unit = units.find(({ length }) => span >= length) ?? units[2];
  const count = Math.max(0, Math.floor(span / unit.length));
  return `${isComing ? 'Starts' : 'Ends'} in ${count} ${unit.name}${count > 1 ? 's' : ''}`;
}
