import type { Timestamp } from '../../backend/Timestamp';
import type { Group } from '../../records/groups/Group';
import type { GroupSlot } from '../../records/groups/GroupSlot';
import { isDrawing, mayClaim } from './canvasRules';

type Turn = 'guess' | 'draw';

/** How a group's canvases stand for one player, as lists show it. */
export interface GroupTurnStatus {
  /** What waits for the player: a drawing to guess first of all, or a canvas to draw on. */
  readonly turn: Turn | undefined;
  /** What the others are to do when nothing waits for the player. */
  readonly othersTurn: Turn;
  readonly lastActivity: Timestamp;
}

export function groupTurnStatus(
  group: Pick<Group, 'updatedAt'>,
  slots: readonly GroupSlot[],
  playerId: string,
): GroupTurnStatus {
  const open = slots.filter(({ expired }) => !expired);
  const isDrawnByOthers = open.length > 0 && open.every(({ state }) => state === 'draw');
  return {
    turn: turnIn(open, playerId),
    othersTurn: isDrawnByOthers ? 'draw' : 'guess',
    // Every move changes its canvas. The group's own time says when its details were changed.
    lastActivity: slots.reduce<Timestamp | undefined>(later, undefined) ?? group.updatedAt,
  };
}

function turnIn(slots: readonly GroupSlot[], playerId: string): Turn | undefined {
  if (slots.some(({ state, turn }) => state === 'guess' && turn !== playerId)) return 'guess';
  return slots.some((slot) => mayClaim(slot) || isDrawing(slot, playerId)) ? 'draw' : undefined;
}

const later = (time: Timestamp | undefined, { updatedAt }: GroupSlot): Timestamp =>
  time && time.compare(updatedAt) > 0 ? time : updatedAt;
