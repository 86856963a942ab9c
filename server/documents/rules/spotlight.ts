import type { StoredOf } from '../../../src/records/collections';
import { documentPath } from '../../../src/records/documentPath';
import { anyId, type WriteRequest } from '../AccessRules';
import { changesOnly, leavesOwnMarks, type TopicRules } from './common';

/** Owners may show and remove their own drawings. Other players may only add their own view or reaction. */
function mayWriteSpotlight(request: WriteRequest<StoredOf<'spotlight'>>): boolean {
  const { id, playerId, before, after, getAfter } = request;
  if (before && before.playerId !== playerId) return after !== undefined && leavesOwnMark(request);
  if (!after) return true;
  if (before && changesOnly(request, 'viewers')) return leavesOwnMark(request);
  return (
    after.playerId === playerId &&
    after.drawingId === id &&
    // Owners can't add views for other players.
    Object.keys(after.viewers ?? {}).length === 0 &&
    getAfter(documentPath('drawings_v3', id))?.pid === playerId
  );
}

const leavesOwnMark = (request: WriteRequest<StoredOf<'spotlight'>>) =>
  changesOnly(request, 'viewers') && leavesOwnMarks(request, 'viewers');

export const spotlightRules = {
  spotlight: {
    read: ({ id, data }) => id !== anyId || data?.playerId !== undefined,
    write: mayWriteSpotlight,
  },
} satisfies TopicRules;
