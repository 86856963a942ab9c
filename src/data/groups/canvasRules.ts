import type { Group } from '../../records/groups/Group';
import { emptyGroupSlot, type GroupSlot, noLimit } from '../../records/groups/GroupSlot';
import { newUuid } from '../../records/uuid';
import { where } from '../../records/where';
import { day, minute } from '../../state/durations';

/**
 * States of a canvas: empty, being drawn on, shown to be guessed, and then given to the first member who solved it.
 * Phones make these moves in transactions, the backend adds its own afterwards, and the access rules refuse all other
 * writes.
 */

/** The canvas after a move. Every move starts a new turn. */
export type CanvasTurn = Pick<GroupSlot, 'state' | 'turn' | 'turnDrawingKey' | 'expired'>;

/** Number of canvases in a new group. */
export const firstCanvases = 3;
export const canvasPrice = 50;
export const boughtDrawings = 20;
const maxBoughtCanvases = 3;

/** Milliseconds after which a turn ends without a heartbeat from its player's phone. */
export const heartbeatTimeout = 3 * minute;
/** Milliseconds in which a drawing can be solved. */
export const drawingLifetime = 2 * day;

/** Returns a turn's id: the millisecond in which it started, which is different for each turn of a canvas. */
export const turnOf = ({ turnTs }: Pick<GroupSlot, 'turnTs'>): number => Math.floor(turnTs.toMillis());

/** Returns until when the drawing on a canvas can be solved, in milliseconds since 1970. */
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

/** Finds a group's canvases without those that are used up, which add up over the years. */
export const inUse = [where('groups/slots', 'expired', '==', false)];

/** Bought and won canvases have a limited number of drawings. */
export const isUsedUp = ({ drawCount, maxDrawings }: GroupSlot): boolean => drawCount >= maxDrawings;

export const mayClaim = (slot: GroupSlot): boolean =>
  slot.state === 'empty' && !slot.expired && !isUsedUp(slot);

/**
 * Adds up drawings and guesses. Each canvas in use has its own counters, since drawings that are sent at once would
 * otherwise conflict in the group's document, which has the sums of the canvases that are used up.
 */
export const countMoves = (slots: readonly GroupSlot[], usedUp?: Group['stats']) => ({
  drawings: slots.reduce((sum, { drawCount }) => sum + drawCount, usedUp?.drawings ?? 0),
  guessSuccess: slots.reduce((sum, { guessCount }) => sum + guessCount, usedUp?.guessSuccess ?? 0),
});

/** Returns true if the player is drawing on the canvas, and if a turn is given, only during that turn. */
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

/** Returns the empty canvas. It expires if it has had its last drawing. */
export const emptied = (slot: GroupSlot): CanvasTurn => ({
  state: 'empty',
  turn: '',
  turnDrawingKey: '',
  expired: isUsedUp(slot),
});
