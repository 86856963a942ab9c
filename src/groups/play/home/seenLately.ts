import { phoneMillis } from '../../../backend/clock';

const seen = new Map<string, number>();
const lately = 10 * 60_000;

/** Whoever was there a moment ago doesn't wait for a welcome. */
export const isSeenLately = (groupId: string): boolean => phoneMillis() - (seen.get(groupId) ?? 0) < lately;

export const noteSeen = (groupId: string): void => void seen.set(groupId, phoneMillis());
