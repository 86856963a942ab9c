import type { GroupSlot } from '../../../records/groups/GroupSlot';
import type { PictureName } from '../../../ui/pictures/picture';

/** What a canvas is for the player who looks at it. */
export type CanvasStatus = 'guess' | 'draw' | 'sending' | 'wait' | 'sent' | 'buy';

interface FaceLook {
  /** Below the canvases, where each has its mark. */
  readonly mark: string;
  readonly icon: PictureName;
  /** What the big button does; where there is nothing to do, it says what to wait for. */
  readonly action: string;
  readonly isIdle?: boolean;
}

const waiting = { mark: 'WAIT', icon: 'groups/group_waitstate_icn', action: 'WAIT', isIdle: true } as const;
export const statusLooks: Readonly<Record<CanvasStatus, FaceLook>> = {
  guess: { mark: 'GUESS', icon: 'groups/group_guessstate_icn', action: 'GUESS' },
  draw: { mark: 'DRAW', icon: 'groups/group_drawstate_icn', action: 'DRAW' },
  sending: waiting,
  wait: waiting,
  sent: { mark: 'SENT', icon: 'groups/group_sentstate_icn', action: 'SHARE' },
  buy: { mark: 'ADD', icon: 'groups/group_addstate_icn', action: 'BUY' },
};

/** `sending`: canvases whose drawing this phone has still to send. */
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

/** The player's own drawings first, then what can be guessed, what can be drawn on, and what others draw on. */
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

/** Canvases keep their places while they are looked at: new ones come last, used-up ones go. */
export function followCanvases(
  shown: readonly GroupSlot[],
  slots: readonly GroupSlot[],
): readonly GroupSlot[] {
  const present = new Map(slots.filter(({ expired }) => !expired).map((slot) => [slot.id, slot]));
  const kept = shown.flatMap(({ id }) => present.get(id) ?? []);
  for (const { id } of kept) present.delete(id);
  return [...kept, ...present.values()];
}

/** The first canvas on which there is something to do; -1 for none. */
export const nextPlayable = (slots: readonly GroupSlot[], playerId: string): number =>
  slots.findIndex((slot) => slot.state === 'empty' || canvasStatus(slot, playerId) === 'guess');
