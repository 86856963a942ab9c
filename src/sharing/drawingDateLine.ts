import { longTimeOfDay, monthName } from '../state/calendar';

/** Returns a text such as "03:45 pm, 5 March 2024". */
export const drawingDateLine = (time: Date): string =>
  `${longTimeOfDay(time).toLowerCase()}, ${time.getDate()} ${monthName(time)} ${time.getFullYear()}`;
