import { twoDigits } from '../state/calendar';
import { day, hour, minute, second } from '../state/durations';

/** Returns e.g. "07:05:09", or "1d 01h" from 25 hours on. */
export function formatCountdown(milliseconds: number): string {
  const left = Math.max(0, milliseconds);
  const hours = Math.floor(left / hour);
  if (hours > 24) return `${Math.floor(left / day)}d ${twoDigits(hours % 24)}h`;
  const [minutes, seconds] = [Math.floor(left / minute) % 60, Math.floor(left / second) % 60];
  return `${twoDigits(hours)}:${twoDigits(minutes)}:${twoDigits(seconds)}`;
}
