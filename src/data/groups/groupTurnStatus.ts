import type { GroupSlot } from '../../records/groups/GroupSlot';
import { isDrawing, mayClaim } from './canvasRules';

/** What waits for a player in a group: a drawing to guess first of all, or a canvas to draw on. */
export function groupTurnStatus(slots: readonly GroupSlot[], playerId: string): 'guess' | 'draw' | undefined {
  if (slots.some(({ state, turn }) => state === 'guess' && turn !== playerId)) return 'guess';
  return slots.some((slot) => mayClaim(slot) || isDrawing(slot, playerId)) ? 'draw' : undefined;
}
