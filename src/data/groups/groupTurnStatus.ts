import type { Timestamp } from '../../backend/Timestamp';
import type { Group } from '../../records/groups/Group';
import type { GroupSlot } from '../../records/groups/GroupSlot';
import { isDrawing, mayClaim } from './canvasRules';

type Turn = 'guess' | 'draw';

/** The state of a group's canvases for one player, as shown in lists. */
export interface GroupTurnStatus {
  /** The player's next move. Guessing comes before drawing. */
  readonly turn: Turn | undefined;
  /** The other members' next move, shown when the player has none. */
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
    // Every move updates its canvas. The group's own `updatedAt` changes with its details.
    lastActivity: slots.reduce<Timestamp | undefined>(later, undefined) ?? group.updatedAt,
  };
}

function turnIn(slots: readonly GroupSlot[], playerId: string): Turn | undefined {
  if (slots.some(({ state, turn }) => state === 'guess' && turn !== playerId)) return 'guess';
  return slots.some((slot) => mayClaim(slot) || isDrawing(slot, playerId)) ? 'draw' : undefined;
}

const later = (time: Timestamp | undefined, { updatedAt }: GroupSlot): Timestamp =>
  time && time.compare(updatedAt) > 0 ? time : updatedAt;
