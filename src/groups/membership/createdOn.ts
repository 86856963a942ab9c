import { shortMonthName } from '../../state/calendar';

const endings = ['th', 'st', 'nd', 'rd'] as const;

/** Returns 1st, 2nd, 3rd, 4th, but 11th, 12th and 13th. */
export function ordinal(day: number): string {
  const isTeen = day % 100 > 10 && day % 100 < 14;
  return `${day}${(!isTeen && endings[day % 10]) || 'th'}`;
}

export const createdOn = (date: Date): string =>
  `Created on ${ordinal(date.getDate())} ${shortMonthName(date)}`;
