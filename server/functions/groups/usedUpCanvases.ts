import { increment } from '../../../src/backend/Documents';
import { countMoves } from '../../../src/data/groups/canvasRules';
import { documentPath } from '../../../src/records/documentPath';
import { groupSlotShape } from '../../../src/records/groups/GroupSlot';
import type { FunctionTopic, Reacting } from '../Functions';
import { changeSlot, slotsInUse } from './canvasDocuments';

/**
 * Phones read only canvases in use, since the others add up over the years. So a used-up canvas leaves what they show
 * of it to the group: its drawings and guesses, and the time of its last move.
 */
function retireCanvas({ before, after, documents }: Reacting<'groups/slots'>): void {
  const [old, slot] = [before, after].map((data) => data && groupSlotShape.read(data));
  if (!slot?.expired) return;
  const path = documentPath('groups', slot.groupId);
  if (!documents.get(path)) return;
  if (!old?.expired) {
    const [other] = slotsInUse(documents, slot.groupId);
    if (other) changeSlot(documents, other, { updatedAt: documents.now });
  }
  // The last guess is counted after the canvas has expired.
  const earlier = countMoves(old?.expired ? [old] : []);
  const { drawings, guessSuccess } = countMoves([slot]);
  const more = [drawings - earlier.drawings, guessSuccess - earlier.guessSuccess] as const;
  if (more.some((count) => count !== 0)) {
    documents.update(path, { stats: { drawings: increment(more[0]), guessSuccess: increment(more[1]) } });
  }
}

export const usedUpCanvases: FunctionTopic = { reactions: [{ on: 'groups/slots', run: retireCanvas }] };
