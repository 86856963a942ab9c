import { nowMillis } from '../../backend/clock';
import { daysAgo, timeOfDay, twoDigits } from '../../state/calendar';

/** Returns the time if it was today, "Yesterday", or the date. */
export function formatLastActivity(time: Date, now = new Date(nowMillis())): string {
  const days = daysAgo(time, now);
  if (days === 0) return timeOfDay(time);
  if (days === 1) return 'Yesterday';
  return [time.getMonth() + 1, time.getDate(), time.getFullYear() % 100].map(twoDigits).join('/');
}
