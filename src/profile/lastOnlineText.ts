import { nowMillis } from '../backend/clock';
import type { UserPresenceData } from '../records/UserPresenceData';

const units = [
  ['day', 86_400],
  ['hour', 3600],
  ['minute', 60],
  ['second', 1],
] as const;

/** Returns a text such as "5 minutes ago". */
export function relativeTimeText(time: number, now = nowMillis()): string {
  const seconds = Math.max(0, Math.trunc((now - time) / 1000));
  const [unit, length] = units.find(([, size]) => seconds >= size) ?? units[3];
  const count = Math.trunc(seconds / length);
  return `${count} ${unit}${count < 2 ? '' : 's'} ago`;
}

export function lastOnlineText({ lastSeen }: UserPresenceData, now?: number): string {
  return lastSeen ? relativeTimeText(lastSeen.toMillis(), now) : 'unknown';
}
