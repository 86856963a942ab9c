import { day } from './durations';

/** Returns 5 as "05". */
export const twoDigits = (number: number): string => String(number).padStart(2, '0');

const startOfDay = (time: Date) => new Date(time.getFullYear(), time.getMonth(), time.getDate()).getTime();

/** Returns 0 for a time on the same local day, 1 for the day before, and so on. */
export const daysAgo = (time: Date, now: Date): number =>
  // Rounded, since days are an hour longer or shorter when the clocks change.
  Math.round((startOfDay(now) - startOfDay(time)) / day);

// Written out, since a slow phone takes long to create its first date format.

const weekdays = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];
const months = [
  ...['January', 'February', 'March', 'April', 'May', 'June'],
  ...['July', 'August', 'September', 'October', 'November', 'December'],
];

export const weekdayName = (time: Date): string => weekdays[time.getDay()]!;

export const monthName = (time: Date): string => months[time.getMonth()]!;

export const shortMonthName = (time: Date): string => monthName(time).slice(0, 3);

/** Returns a time such as "1:05 PM". */
export function timeOfDay(time: Date): string {
  const hours = time.getHours();
  return `${hours % 12 || 12}:${twoDigits(time.getMinutes())} ${hours < 12 ? 'AM' : 'PM'}`;
}

/** Returns a time such as "01:05 PM". */
export const longTimeOfDay = (time: Date): string => timeOfDay(time).padStart(8, '0');
