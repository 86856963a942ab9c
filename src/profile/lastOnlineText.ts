import { nowMillis } from '../backend/clock';
import type { UserPresenceData } from '../records/UserPresenceData';
import { largestUnit } from '../ui/text';

/** Returns a text such as "5 minutes ago". */
export function relativeTimeText(time: number): string {
  const [count, unit] = largestUnit(nowMillis() - time);
  return `${count} ${unit}${count < 2 ? '' : 's'} ago`;
}

export function lastOnlineText({ lastSeen }: UserPresenceData): string {
  return lastSeen ? relativeTimeText(lastSeen.toMillis()) : 'unknown';
}
