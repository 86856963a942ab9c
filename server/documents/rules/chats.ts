import { isId } from '../../../src/backend/shared/ids';
import { isStoredMap } from '../../../src/backend/shared/values';
import { documentPath } from '../../../src/records/documentPath';
import type { WriteRequest } from '../AccessRules';
import { isHiddenPlayer } from './common';

/** True if the player may write in chats. Suspended players may still have the game open. */
export const maySpeak = ({ playerId, getBefore }: WriteRequest): boolean =>
  !isHiddenPlayer(getBefore(documentPath('users', playerId)));

/**
 * True if the deleted message announced a like that is removed in the same write. `answers` is the field with the
 * liked message's id, `likes` the field of that message with the announcements.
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
