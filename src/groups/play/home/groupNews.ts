import { nowMillis } from '../../../backend/clock';
import type { InboxMessage } from '../../../records/groups/InboxMessage';

export interface LostStreak {
  readonly type: 'streak';
  readonly lostStreak: number;
  /** The drawing that nobody guessed in time; undefined when the members gave up on it. */
  readonly expired?: { readonly slotId: string; readonly drawingId: string };
}
export interface WonPoints {
  readonly type: 'points';
  readonly points: number;
  readonly guesserIds: readonly string[];
  readonly drawings: number;
}
/** What the player missed in a group, with the messages that told it. */
export type GroupNews = (LostStreak | WonPoints) & { readonly ids: readonly string[] };

const newsLifetime = 72 * 3_600_000;

const isPoints = (
  message: InboxMessage,
): message is InboxMessage & { readonly isComplete: true; readonly type: 'lbPoints' } =>
  message.isComplete && message.type === 'lbPoints';

/** Points that the player hasn't been told of. */
export const untoldPoints = (messages: readonly InboxMessage[], groupId: string): number =>
  messages
    .map((message) => (isPoints(message) && message.groupId === groupId ? message.points : 0))
    .reduce((sum, points) => sum + points, 0);

/** One thing at a time: first the last streak that was lost, then all points together. */
export function nextNews(
  messages: readonly InboxMessage[],
  groupId: string,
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
    const expired = reason === 'groupDrawingExpired' ? { expired: { slotId, drawingId } } : {};
    return { type: 'streak', lostStreak, ...expired, ids: breaks.map(({ id }) => id) };
  }
  const won = own.flatMap((message) => (isPoints(message) ? [message] : []));
  if (won.length === 0) return undefined;
  return {
    type: 'points',
    points: won.reduce((sum, { points }) => sum + points, 0),
    guesserIds: [...new Set(won.map(({ guesserId }) => guesserId))],
    drawings: won.length,
    ids: won.map(({ id }) => id),
  };
}

/** "Maya", or "Maya + 2 others". */
export const guessersText = ([first = 'Somebody', ...others]: readonly string[]): string =>
  others.length === 0 ? first : `${first} + ${others.length} other${others.length === 1 ? '' : 's'}`;
