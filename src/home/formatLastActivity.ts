import { nowMillis } from '../backend/clock';
import { daysAgo, twoDigits } from '../state/calendar';

/** Created while home is loading, since browsers take long for it and a new game must show at once. */
const clockTime = new Intl.DateTimeFormat(undefined, { hour: 'numeric', minute: '2-digit' });

/** Returns the time if it was today, "Yesterday", or the date. */
export function formatLastActivity(time: Date, now = new Date(nowMillis())): string {
  const days = daysAgo(time, now);
  if (days === 0) return clockTime.format(time);
  if (days === 1) return 'Yesterday';
  return [time.getMonth() + 1, time.getDate(), time.getFullYear() % 100].map(twoDigits).join('/');
}
