import type { StoredMap } from '../../../src/backend/Documents';
import { Timestamp } from '../../../src/backend/Timestamp';
import { spotlightHours } from '../../../src/records/SpotlightEntry';
import type { WriteRequest } from '../AccessRules';
import { changesOnly, isText, type TopicRules } from './common';

const dayMillis = spotlightHours * 3_600_000;

/** Owners show and withdraw their drawings; everybody else leaves only their own mark. */
function mayWriteSpotlight(request: WriteRequest): boolean {
  const { id, playerId, before, after, now, getAfter } = request;
  if (before && before.playerId !== playerId) return after !== undefined && leavesOwnMark(request);
  if (!after) return true;
  if (before && changesOnly(request, 'viewers')) return leavesOwnMark(request);
  const expiryAt = after.expiryAt instanceof Timestamp ? after.expiryAt.toMillis() : Number.NaN;
  return (
    after.playerId === playerId &&
    after.drawingId === id &&
    getAfter(['drawings_v3', id])?.pid === playerId &&
    // Phones' clocks differ a little.
    expiryAt <= now.toMillis() + dayMillis + 600_000
  );
}

function leavesOwnMark(request: WriteRequest): boolean {
  const viewers = (document: StoredMap | undefined) => (document?.viewers ?? {}) as StoredMap;
  const mark = viewers(request.after)[request.playerId];
  const others = { before: viewers(request.before), after: viewers(request.after) };
  return (
    changesOnly(request, 'viewers') &&
    (mark === null || isText(mark, 32)) &&
    changesOnly({ ...request, ...others }, request.playerId)
  );
}

export const spotlightRules = {
  spotlight: { read: ({ playerId }) => playerId !== '', write: mayWriteSpotlight },
} satisfies TopicRules;
