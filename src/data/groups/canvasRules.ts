import { emptyGroupSlot, type GroupSlot, noLimit } from '../../records/groups/GroupSlot';
import { newUuid } from '../../records/uuid';

/**
 * The life of a canvas: empty, drawn on, up to be guessed, and on to whoever was first. Phones make these moves in
 * transactions, the backend makes its own after them, and its access rules refuse every other write.
 */

/** What a move leaves; each begins a new turn, now. */
export type CanvasTurn = Pick<GroupSlot, 'state' | 'turn' | 'turnDrawingKey' | 'expired'>;

/** How many canvases a group has from the beginning. */
export const firstCanvases = 3;
export const canvasPrice = 50;
export const boughtDrawings = 20;
const maxBoughtCanvases = 3;

/** So long a turn lasts without a sign of its player. */
export const heartbeatTimeout = 3 * 60_000;
/** So long a drawing can be won. */
export const drawingLifetime = 48 * 3_600_000;

/** A turn is named by the millisecond in which it began; no two have the same name. */
export const turnOf = ({ turnTs }: Pick<GroupSlot, 'turnTs'>): number => Math.floor(turnTs.toMillis());

/** Until when the drawing on a canvas can be won. */
export const drawingEnd = (slot: Pick<GroupSlot, 'turnTs'>): number => turnOf(slot) + drawingLifetime;

export const newCanvas = (groupId: string, details: Partial<GroupSlot> = {}): GroupSlot => ({
  ...emptyGroupSlot,
  id: newUuid(),
  version: 1,
  groupId,
  state: 'empty',
  maxDrawings: noLimit,
  ...details,
});

export const newBoughtSlot = (playerId: string, groupId: string): GroupSlot =>
  newCanvas(groupId, { boughtBy: playerId, maxDrawings: boughtDrawings, type: 'limitedDrawing' });

export const isBoughtCanvas = ({ type, expired }: GroupSlot): boolean =>
  type === 'limitedDrawing' && !expired;

export const mayBuyCanvas = (slots: readonly GroupSlot[]): boolean =>
  slots.filter(isBoughtCanvas).length < maxBoughtCanvases;

/** Bought and won canvases take only so many drawings. */
export const isUsedUp = ({ drawCount, maxDrawings }: GroupSlot): boolean => drawCount >= maxDrawings;

export const mayClaim = (slot: GroupSlot): boolean =>
  slot.state === 'empty' && !slot.expired && !isUsedUp(slot);

/**
 * What the group has drawn and guessed: each canvas counts its own. Two drawings that are sent at once would otherwise
 * have to wait for each other at the group's document.
 */
export const countMoves = (slots: readonly GroupSlot[]): { drawings: number; guesses: number } => ({
  drawings: slots.reduce((sum, { drawCount }) => sum + drawCount, 0),
  guesses: slots.reduce((sum, { guessCount }) => sum + guessCount, 0),
});

/** Whether the player draws there; with a turn, whether it is still that one. */
export const isDrawing = (slot: GroupSlot, playerId: string, turn = turnOf(slot)): boolean =>
  slot.state === 'draw' && slot.turn === playerId && turnOf(slot) === turn;

export const isUp = (slot: GroupSlot, drawingId: string): boolean =>
  slot.state === 'guess' && slot.turnDrawingKey === drawingId;

export const drawnBy = (playerId: string): CanvasTurn => ({
  state: 'draw',
  turn: playerId,
  turnDrawingKey: '',
  expired: false,
});

export const showing = (drawingId: string, artistId: string): CanvasTurn => ({
  state: 'guess',
  turn: artistId,
  turnDrawingKey: drawingId,
  expired: false,
});

/** Free again, unless it has had its last drawing. */
export const emptied = (slot: GroupSlot): CanvasTurn => ({
  state: 'empty',
  turn: '',
  turnDrawingKey: '',
  expired: isUsedUp(slot),
});
