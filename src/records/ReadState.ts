import { Timestamp } from '../backend/Timestamp';
import { nullable, type RecordOf, shape, storedAs, text, time } from './shape';

/** The newest chat message, and the newest news of the game, that a player has read. */
const readState = <const Key extends string>(updateKey: Key) =>
  shape({
    lastRead: storedAs('last_read', text),
    readTime: storedAs('read_time', time),
    lastUpdateRead: storedAs(updateKey, nullable(text)),
    updateReadTime: storedAs('update_read_time', nullable(time)),
  });

/** The two chats store one field under different names. */
export const gameReadStateShape = readState('last_update_read');
export const groupReadStateShape = readState('last_read_update');
export type ReadState = RecordOf<typeof gameReadStateShape>;

const longAgo = 100 * 86_400;

/** Returns the state of a player who has read nothing yet. */
export function emptyReadState(): ReadState {
  const now = Timestamp.now();
  const readTime = new Timestamp(now.seconds - longAgo, now.nanoseconds);
  return { lastRead: '', readTime, lastUpdateRead: undefined, updateReadTime: undefined };
}
