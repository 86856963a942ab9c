import { nowMillis } from '../backend/clock';

/** Made while home is loading: browsers need long for it, and a game that arrives must show at once. */
const clockTime = new Intl.DateTimeFormat(undefined, { hour: 'numeric', minute: '2-digit' });

/** When something last happened, as lists show it: the time of today, "Yesterday", or the date. */
export function formatLastActivity(time: Date, now = new Date(nowMillis())): string {
  const day = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate()).getTime();
  const yesterday = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1);
  if (day(time) === day(now)) return clockTime.format(time);
  if (day(time) === yesterday.getTime()) return 'Yesterday';
  const two = (number: number) => String(number).padStart(2, '0');
  return `${two(time.getMonth() + 1)}/${two(time.getDate())}/${two(time.getFullYear() % 100)}`;
}
