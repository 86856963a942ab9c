import { nowMillis } from '../../../backend/clock';
import type { StreakBreakReason } from '../../../records/enumerations';
import type { InboxMessage } from '../../../records/groups/InboxMessage';
import type { DrawingKey } from '../../../registry/contracts/GroupPlayService';
import { day } from '../../../state/durations';
import { pluralize } from '../../../ui/text';

interface LostStreak {
  readonly type: 'streak';
  readonly lostStreak: number;
  readonly reason: StreakBreakReason;
  /** The drawing that no member has guessed. */
  readonly drawing: DrawingKey;
}
/** Won points, and the parts of them that count for the race and the quest on the tiles. */
interface PointSums {
  readonly points: number;
  readonly racePoints: number;
  readonly questPoints: number;
}
export interface WonPoints extends PointSums {
  readonly type: 'points';
  readonly guesserIds: readonly string[];
  readonly drawings: number;
}
/** News of a group since the player's last visit, with the ids of the messages that said so. */
export type GroupNews = (LostStreak | WonPoints) & { readonly ids: readonly string[] };

const newsLifetime = 3 * day;

const isPoints = (message: InboxMessage) => message.isComplete && message.type === 'lbPoints';
const isStreakBreak = (message: InboxMessage) => message.isComplete && message.type === 'streakBreak';

/** The race and the quest on the tiles, and when they began, in milliseconds. Infinite if there is none. */
export interface ShownGoals {
  /** A small group's race keeps its id when it begins anew. */
  readonly raceId: string;
  readonly raceStart: number;
  readonly questStart: number;
}

/** Sums up the points that the messages report for a group. */
export function pointsIn(messages: readonly InboxMessage[], groupId: string, shown: ShownGoals): PointSums {
  const won = messages.filter(isPoints).filter((message) => message.groupId === groupId);
  const sumOf = (counted: typeof won) => counted.reduce((sum, { points }) => sum + points, 0);
  const since = (start: number) => won.filter(({ time }) => time.toMillis() > start);
  return {
    points: sumOf(won),
    racePoints: sumOf(since(shown.raceStart).filter(({ raceId }) => raceId === shown.raceId)),
    questPoints: sumOf(since(shown.questStart)),
  };
}

/** Returns the next news to show: first the last lost streak, then all points together. */
export function nextNews(
  messages: readonly InboxMessage[],
  groupId: string,
  goals: ShownGoals,
  now = nowMillis(),
): GroupNews | undefined {
  const own = messages.filter((message) => message.isComplete && message.groupId === groupId);
  const breaks = own
    .filter(isStreakBreak)
    .filter(({ time, currentStreak }) => currentStreak > 0 && now - time.toMillis() < newsLifetime)
    .sort((one, other) => other.time.compare(one.time));
  const [last] = breaks;
  if (last) {
    const { currentStreak: lostStreak, reason, slotId, drawingId } = last;
    const drawing = { id: drawingId, groupId, slotId };
    return { type: 'streak', lostStreak, reason, drawing, ids: breaks.map(({ id }) => id) };
  }
  const won = own.filter(isPoints);
  if (won.length === 0) return undefined;
  return {
    type: 'points',
    ...pointsIn(won, groupId, goals),
    guesserIds: [...new Set(won.map(({ guesserId }) => guesserId))],
    drawings: won.length,
    ids: won.map(({ id }) => id),
  };
}

/** Returns "Maya" or "Maya + 2 others". */
export const guessersText = ([first = 'Somebody', ...others]: readonly string[]): string =>
  others.length === 0 ? first : `${first} + ${others.length} ${pluralize('other', others.length)}`;
