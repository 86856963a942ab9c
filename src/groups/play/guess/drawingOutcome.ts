import { drawingLifetime, isUp, turnOf } from '../../../data/groups/canvasRules';
import type { GroupSlot, SlotGuessData } from '../../../records/groups/GroupSlot';

/**
 * What has become of a drawing on a canvas:
 * - `open`: the first member to solve it wins points and the canvas
 * - `won`: a member has solved it
 * - `lost`: too many members have given up
 * - `expired`: the time for guessing is over
 */
export type DrawingOutcome = 'open' | 'won' | 'lost' | 'expired';

/** `hungAt` is the time at which the drawing was put on the canvas, if this phone has seen it there. */
export function drawingOutcome(
  drawingId: string,
  slot: GroupSlot,
  { firstGuess }: Pick<SlotGuessData, 'firstGuess'>,
  hungAt: number | undefined,
): DrawingOutcome {
  if (firstGuess) return 'won';
  // Canvases are deleted only with their group, which the page reports itself.
  const isDeleted = slot.id === '';
  if (isUp(slot, drawingId) || isDeleted) return 'open';
  return hungAt !== undefined && turnOf(slot) < hungAt + drawingLifetime ? 'lost' : 'expired';
}
