import { nowMillis } from '../backend/clock';
import { daysAgo, twoDigits } from '../state/calendar';
import { day, week } from '../state/durations';

/** Returns a time such as "01:05 PM". */
export function formatMessageTime(time: Date): string {
  const hours = time.getHours();
  return `${twoDigits(hours % 12 || 12)}:${twoDigits(time.getMinutes())} ${hours < 12 ? 'AM' : 'PM'}`;
}

const weekday = new Intl.DateTimeFormat('en-US', { weekday: 'long' });
const longDate = new Intl.DateTimeFormat('en-US', { year: 'numeric', month: 'long', day: 'numeric' });

/** Returns the title above the messages of a day. */
export function dayLabel(time: Date, now = new Date(nowMillis())): string {
  const days = daysAgo(time, now);
  if (days === 0) return 'Today';
  if (days === 1) return 'Yesterday';
  return now.getTime() - time.getTime() >= week + day ? longDate.format(time) : weekday.format(time);
}
