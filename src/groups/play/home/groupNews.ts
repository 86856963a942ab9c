import { nowMillis } from '../../../backend/clock';
import type { StreakBreakReason } from '../../../records/enumerations';
import type { InboxMessage } from '../../../records/groups/InboxMessage';
import type { DrawingKey } from '../../../registry/contracts/GroupPlayService';
import { day } from '../../../state/durations';
import { pluralize } from '../../../ui/text';

export interface LostStreak {
  readonly type: 'streak';
  readonly lostStreak: number;
  readonly reason: StreakBreakReason;
  /** The drawing that no member has guessed. */
  readonly drawing: DrawingKey;
}
export interface WonPoints {
  readonly type: 'points';
  readonly points: number;
  /** The part of the points that counts for the race on the tile. */
  readonly racePoints: number;
  readonly guesserIds: readonly string[];
  readonly drawings: number;
}
/** News of a group since the player's last visit, with the ids of the messages that said so. */
export type GroupNews = (LostStreak | WonPoints) & { readonly ids: readonly string[] };

const newsLifetime = 3 * day;

const isPoints = (
  message: InboxMessage,
): message is InboxMessage & { readonly isComplete: true; readonly type: 'lbPoints' } =>
  message.isComplete && message.type === 'lbPoints';

/** Sums up the points that the messages report for a group. With `raceId` only those of that race. */
export const pointsIn = (messages: readonly InboxMessage[], groupId: string, raceId?: string): number =>
  messages
    .filter(isPoints)
    .filter((message) => message.groupId === groupId)
    .filter((message) => raceId === undefined || message.raceId === raceId)
    .reduce((sum, { points }) => sum + points, 0);

/** Returns the next news to show: first the last lost streak, then all points together. */
export function nextNews(
  messages: readonly InboxMessage[],
  groupId: string,
  raceId: string,
  now = nowMillis(),
): GroupNews | undefined {
  const own = messages.filter((message) => message.isComplete && message.groupId === groupId);
  const breaks = own
    .flatMap((message) => (message.isComplete && message.type === 'streakBreak' ? [message] : []))
    .filter(({ time, currentStreak }) => currentStreak > 0 && now - time.toMillis() < newsLifetime)
    .sort((one, other) => other.time.compare(one.time));
  const [last] = breaks;
  if (last) {
    const { currentStreak: lostStreak, reason, slotId, drawingId } = last;
    const drawing = { id: drawingId, groupId, slotId };
    return { type: 'streak', lostStreak, reason, drawing, ids: breaks.map(({ id }) => id) };
  }
  const won = own.flatMap((message) => (isPoints(message) ? [message] : []));
  if (won.length === 0) return undefined;
  return {
    type: 'points',
    points: pointsIn(won, groupId),
    racePoints: pointsIn(won, groupId, raceId),
    guesserIds: [...new Set(won.map(({ guesserId }) => guesserId))],
    drawings: won.length,
    ids: won.map(({ id }) => id),
  };
}

/** Returns "Maya" or "Maya + 2 others". */
export const guessersText = ([first = 'Somebody', ...others]: readonly string[]): string =>
  others.length === 0 ? first : `${first} + ${others.length} ${pluralize('other', others.length)}`;
