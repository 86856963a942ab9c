import { nowMillis } from '../backend/clock';

/** Created while home is loading, since browsers take long for it and a new game must show at once. */
const clockTime = new Intl.DateTimeFormat(undefined, { hour: 'numeric', minute: '2-digit' });

/** Returns the time if it was today, "Yesterday", or the date. */
export function formatLastActivity(time: Date, now = new Date(nowMillis())): string {
  const day = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate()).getTime();
  const yesterday = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1);
  if (day(time) === day(now)) return clockTime.format(time);
  if (day(time) === yesterday.getTime()) return 'Yesterday';
  const two = (number: number) => String(number).padStart(2, '0');
  return `${two(time.getMonth() + 1)}/${two(time.getDate())}/${two(time.getFullYear() % 100)}`;
}
