import { isId } from '../../../src/backend/shared/ids';
import { isStoredMap } from '../../../src/backend/shared/values';
import type { Timestamp } from '../../../src/backend/Timestamp';
import { documentPath } from '../../../src/records/documentPath';
import type { WriteRequest } from '../AccessRules';
import { isShutOut } from './common';

/** The backend sets the time. Older games tell their own: from further ahead it would hide all later messages. */
const maxAhead = 60_000;

export const isSentNow = (time: Timestamp, now: Timestamp): boolean =>
  time.toMillis() <= now.toMillis() + maxAhead;

/** Whether the player may write into chats at all. A suspended one may still have the game open. */
export const maySpeak = ({ playerId, getBefore }: WriteRequest): boolean =>
  !isShutOut(getBefore(documentPath('users', playerId)));

/**
 * Whether the message that is deleted announced a like that goes with it. `answers` names the field with the liked
 * message, `likes` the one there that holds the announcements.
 */
export function takesLikeBack(request: WriteRequest, answers: string, likes: string): boolean {
  const { id, playerId, path, before, getBefore, getAfter } = request;
  const likedId = before?.[answers];
  if (typeof likedId !== 'string' || !isId(likedId)) return false;
  const liked = [...path.slice(0, -1), likedId];
  const announcement = (get: WriteRequest['getAfter']) => {
    const marks = get(liked)?.[likes];
    return isStoredMap(marks) ? marks[playerId] : undefined;
  };
  return announcement(getBefore) === id && announcement(getAfter) !== id;
}
