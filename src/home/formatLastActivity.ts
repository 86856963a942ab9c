import { nowMillis } from '../backend/clock';
import { daysAgo, twoDigits } from '../state/calendar';

let created: Intl.DateTimeFormat | undefined;
/** Writes a time as is usual in the player's country. */
const clockTime = () =>
  (created ??= new Intl.DateTimeFormat(undefined, { hour: 'numeric', minute: '2-digit' }));
// A slow phone takes 60 ms for this, so it has a task of its own between home's code and its rows.
setTimeout(clockTime);

/** Returns the time if it was today, "Yesterday", or the date. */
export function formatLastActivity(time: Date, now = new Date(nowMillis())): string {
  const days = daysAgo(time, now);
  if (days === 0) return clockTime().format(time);
  if (days === 1) return 'Yesterday';
  return [time.getMonth() + 1, time.getDate(), time.getFullYear() % 100].map(twoDigits).join('/');
}
