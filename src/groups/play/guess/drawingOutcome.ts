import { drawingLifetime, isUp, turnOf } from '../../../data/groups/canvasRules';
import type { GroupSlot, SlotGuessData } from '../../../records/groups/GroupSlot';

/**
 * How a drawing on a canvas fares:
 * - `open`: whoever is right now wins points and the canvas
 * - `won`: somebody was first
 * - `lost`: too many have given up
 * - `expired`: it was up for too long
 */
export type DrawingOutcome = 'open' | 'won' | 'lost' | 'expired';

/** `hungAt`: when the drawing came up, if the phone has seen it there. */
export function drawingOutcome(
  drawingId: string,
  slot: GroupSlot,
  { firstGuess }: Pick<SlotGuessData, 'firstGuess'>,
  hungAt: number | undefined,
): DrawingOutcome {
  if (firstGuess) return 'won';
  if (isUp(slot, drawingId)) return 'open';
  return hungAt !== undefined && turnOf(slot) < hungAt + drawingLifetime ? 'lost' : 'expired';
}
