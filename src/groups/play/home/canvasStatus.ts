import type { GroupSlot } from '../../../records/groups/GroupSlot';
import type { PictureName } from '../../../ui/pictures/picture';

/** Tells what the player can do with a canvas. */
export type CanvasStatus = 'guess' | 'draw' | 'sending' | 'wait' | 'sent' | 'buy';

interface StatusLook {
  /** Label of the canvas's icon below the row. */
  readonly mark: string;
  readonly icon: PictureName;
  /** Label of the main button. A disabled button says what the player is waiting for. */
  readonly action: string;
  readonly isIdle?: boolean;
}

const waiting = { mark: 'WAIT', icon: 'groups/group_waitstate_icn', action: 'WAIT', isIdle: true } as const;
export const statusLooks: Readonly<Record<CanvasStatus, StatusLook>> = {
  guess: { mark: 'GUESS', icon: 'groups/group_guessstate_icn', action: 'GUESS' },
  draw: { mark: 'DRAW', icon: 'groups/group_drawstate_icn', action: 'DRAW' },
  sending: waiting,
  wait: waiting,
  sent: { mark: 'SENT', icon: 'groups/group_sentstate_icn', action: 'SHARE' },
  buy: { mark: 'ADD', icon: 'groups/group_addstate_icn', action: 'BUY' },
};

/** `sending` holds the canvases whose drawing this phone is still sending. */
export function canvasStatus(
  { id, state, turn }: GroupSlot,
  playerId: string,
  sending: ReadonlySet<string> = new Set(),
): CanvasStatus {
  if (state === 'guess') return turn === playerId ? 'sent' : 'guess';
  if (state === 'draw' && turn !== playerId) return 'wait';
  return state === 'draw' && sending.has(id) ? 'sending' : 'draw';
}

const order: readonly CanvasStatus[] = ['sent', 'guess', 'draw', 'wait'];

/**
 * Sorts the canvases: the player's own drawings first, then those to guess, to draw on, and those on which others
 * draw.
 */
export function orderCanvases(slots: readonly GroupSlot[], playerId: string): readonly GroupSlot[] {
  const placed = slots.map((slot) => {
    const status = canvasStatus(slot, playerId);
    const since = status === 'draw' ? slot.createdAt : slot.updatedAt;
    return { slot, place: order.indexOf(status), since };
  });
  return placed
    .sort((one, other) => one.place - other.place || one.since.compare(other.since))
    .map(({ slot }) => slot);
}

/**
 * Updates the canvases without changing their order while the player looks at them. New ones are added at the end,
 * used-up ones removed.
 */
export function followCanvases(
  shown: readonly GroupSlot[],
  slots: readonly GroupSlot[],
): readonly GroupSlot[] {
  const present = new Map(slots.filter(({ expired }) => !expired).map((slot) => [slot.id, slot]));
  const kept = shown.flatMap(({ id }) => present.get(id) ?? []);
  for (const { id } of kept) present.delete(id);
  return [...kept, ...present.values()];
}

/** Returns the index of the first canvas that the player can play on, or -1. */
export const nextPlayable = (slots: readonly GroupSlot[], playerId: string): number =>
  slots.findIndex((slot) => slot.state === 'empty' || canvasStatus(slot, playerId) === 'guess');
