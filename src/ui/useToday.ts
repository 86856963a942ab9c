import { distinctUntilChanged, interval, map, share } from 'rxjs';
import { nowMillis } from '../backend/clock';
import { useStream } from '../state/useBloc';

const now = () => new Date(nowMillis());
const dates = interval(1000).pipe(
  map(() => now().toDateString()),
  distinctUntilChanged(),
  share(),
);

/** Returns the current time. Renders again when a new day has begun, also while the phone was asleep. */
export function useToday(): Date {
  useStream(dates, now().toDateString());
  return now();
}
