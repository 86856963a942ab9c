import { nowMillis } from '../backend/clock';
import { day, week } from '../state/durations';

const two = (number: number) => String(number).padStart(2, '0');

/** Returns a time such as "01:05 PM". */
export function formatMessageTime(time: Date): string {
  const hours = time.getHours();
  return `${two(hours % 12 || 12)}:${two(time.getMinutes())} ${hours < 12 ? 'AM' : 'PM'}`;
}

const dayOf = (time: Date) => new Date(time.getFullYear(), time.getMonth(), time.getDate()).getTime();
export const isSameDay = (one: Date, other: Date): boolean => dayOf(one) === dayOf(other);

const weekday = new Intl.DateTimeFormat('en-US', { weekday: 'long' });
const longDate = new Intl.DateTimeFormat('en-US', { year: 'numeric', month: 'long', day: 'numeric' });

/** Returns the title above the messages of a day. */
export function dayLabel(time: Date, now = new Date(nowMillis())): string {
  if (isSameDay(time, now)) return 'Today';
  if (isSameDay(time, new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1))) return 'Yesterday';
  return now.getTime() - time.getTime() >= week + day ? longDate.format(time) : weekday.format(time);
}
