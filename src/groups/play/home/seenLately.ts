import { phoneMillis } from '../../../backend/clock';
import { minute } from '../../../state/durations';

const seen = new Map<string, number>();
const introPause = 10 * minute;

/** True if the player was on the group's home a short time ago. Then the intro is skipped. */
export const isSeenLately = (groupId: string): boolean =>
  phoneMillis() - (seen.get(groupId) ?? 0) < introPause;

export const noteSeen = (groupId: string): void => void seen.set(groupId, phoneMillis());
