/** Speed factors by whole minutes of drawing time, from 1 minute on. */
const standardSpeeds = [
  1.5, 1.75, 2, 2.25, 2.5, 2.75, 3, 3.2, 3.4, 3.6, 3.8, 4, 4.2, 4.4, 4.5, 4.6, 4.7, 4.8, 4.9, 5, 5.1, 5.2,
  5.3, 5.4, 5.5, 5.6, 5.7, 5.8, 5.9, 6,
];
const eventSpeeds = [
  2, 2.5, 3, 3.1, 4, 4.4, 4.8, 5.2, 5.6, 6, 6.2, 6.4, 6.6, 6.8, 7, 7.2, 7.4, 7.6, 7.8, 8, 8.2, 8.4, 8.6, 8.8,
  9, 9.2, 9.4, 9.6, 9.8, 10,
];

/** Returns the speed factor for a drawing time in milliseconds. Long drawings are replayed faster. */
export function chooseReplaySpeed(drawingTime: number, forEvent = false): number {
  const minutes = Math.ceil(drawingTime / 60_000);
  const known = (forEvent ? eventSpeeds : standardSpeeds)[minutes - 1];
  return known ?? (minutes >= 6 ? 6 : 1);
}
