import { day } from './durations';

/** Returns 5 as "05". */
export const twoDigits = (number: number): string => String(number).padStart(2, '0');

const startOfDay = (time: Date) => new Date(time.getFullYear(), time.getMonth(), time.getDate()).getTime();

/** Returns 0 for a time on the same local day, 1 for the day before, and so on. */
export const daysAgo = (time: Date, now: Date): number =>
  // Rounded, since days are an hour longer or shorter when the clocks change.
  Math.round((startOfDay(now) - startOfDay(time)) / day);
