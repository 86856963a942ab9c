const clock = new Intl.DateTimeFormat('en-US', { hour: '2-digit', minute: '2-digit' });
const day = new Intl.DateTimeFormat('en-GB', { day: 'numeric', month: 'long', year: 'numeric' });

/** Returns a text such as "03:45 pm, 5 March 2024". */
export const drawingDateLine = (time: Date): string =>
  `${clock.format(time).replace(/\s/g, ' ').toLowerCase()}, ${day.format(time)}`;
