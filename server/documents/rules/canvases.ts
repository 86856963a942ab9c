import type { StoredMap } from '../../../src/backend/Documents';
import { sameValue } from '../../../src/backend/shared/values';
import {
  type CanvasTurn,
  canvasPrice,
  drawnBy,
  emptied,
  isDrawing,
  mayClaim,
  newBoughtSlot,
} from '../../../src/data/groups/canvasRules';
import { type GuessStep, guessStep } from '../../../src/data/groups/guessRules';
import { isGroupAdmin, isGroupMember } from '../../../src/data/groups/membershipRules';
import type { StoredOf } from '../../../src/records/collections';
import { drawingCaptionShape } from '../../../src/records/DrawingData';
import { documentPath } from '../../../src/records/documentPath';
import { type Group, groupShape } from '../../../src/records/groups/Group';
import {
  emptyGroupGuessData,
  type GroupGuessData,
  type GroupSlot,
  groupGuessDataShape,
  groupSlotShape,
  slotGuessDataShape,
} from '../../../src/records/groups/GroupSlot';
import { sameRecord } from '../../../src/records/sameRecord';
import { wordRewardPoints } from '../../../src/records/Word';
import type { CollectionRules, WriteRequest } from '../AccessRules';
import { changesOnly } from './common';
import { coinsSpent } from './inventory';
import { readable } from './readable';

type Look = WriteRequest['getBefore'];

/** The highest reward of any word in the game. */
const maxWordPoints = 50;
/**
 * Most times that a player can give up on one drawing. Somebody who never stopped would fill the group's chat, and keep
 * others from guessing, since each attempt changes the drawing's guesses.
 */
const maxGiveUps = 200;

function groupIn(get: Look, groupId: string): Group | undefined {
  const data = get(documentPath('groups', groupId));
  return data && groupShape.read(data);
}

function slotIn(get: Look, groupId: string, slotId: string): GroupSlot | undefined {
  const data = get(documentPath('groups/slots', groupId, slotId));
  return data && groupSlotShape.read(data);
}

const turnIn = ({ state, turn, turnDrawingKey, expired }: GroupSlot): CanvasTurn => ({
  state,
  turn,
  turnDrawingKey,
  expired,
});

const sameOwn = (one: GroupGuessData, other: GroupGuessData): boolean =>
  sameRecord({ ...one, startAt: other.startAt, updatedAt: other.updatedAt }, other);

/** Returns the player's attempt at a drawing, if the write contains all of its changes and nothing else. */
function answerIn(
  { playerId, getBefore, getAfter }: WriteRequest,
  groupId: string,
  slotId: string,
  drawingId: string,
): GuessStep | undefined {
  const readOwn = (get: Look) => {
    const data = get(documentPath('drawings_v3/group_guess', drawingId, playerId));
    return data && groupGuessDataShape.read(data);
  };
  const readGuesses = (get: Look) => {
    const data = get(documentPath('groups/slots/guess_data', groupId, slotId, drawingId));
    return data && slotGuessDataShape.read(data);
  };
  const group = groupIn(getBefore, groupId);
  const [slot, slotAfter] = [slotIn(getBefore, groupId, slotId), slotIn(getAfter, groupId, slotId)];
  const [guesses, guessesAfter] = [readGuesses(getBefore), readGuesses(getAfter)];
  const [own, ownAfter] = [readOwn(getBefore), readOwn(getAfter)];
  if (!slot || !slotAfter || !guesses || !guessesAfter || !ownAfter) return undefined;
  if (guesses.artistId === playerId || !group || !isGroupMember(group, playerId)) return undefined;
  if (ownAfter.giveupCount > maxGiveUps) return undefined;

  const isSolved = ownAfter.guessed && !own?.guessed;
  const step = guessStep(
    { playerId, drawingId, group, slot, guesses, own },
    isSolved ? { isSolved } : { isSolved, giveUpsBefore: ownAfter.giveupCount - 1 },
  );
  const isWhole =
    step.own !== undefined &&
    sameOwn(step.own, ownAfter) &&
    sameRecord({ ...(step.guesses ?? guesses), updatedAt: guessesAfter.updatedAt }, guessesAfter) &&
    sameRecord(step.turn ?? turnIn(slot), turnIn(slotAfter));
  return isWhole ? step : undefined;
}

const refuseUnreadable =
  (rule: CollectionRules['write']): CollectionRules['write'] =>
  (request) =>
    readable(() => rule(request)) === true;

/** True for a new bought canvas that is paid in the same write. The limit per group is checked by a reaction. */
function isBoughtCanvas(request: WriteRequest, slot: GroupSlot): boolean {
  const { id, playerId } = request;
  const { turnTs, createdAt, updatedAt, groupId } = slot;
  const bought = { ...newBoughtSlot(playerId, groupId), id, turnTs, createdAt, updatedAt };
  return /^[\w-]+$/.test(id) && sameRecord(slot, bought) && coinsSpent(request) >= canvasPrice;
}

export const mayWriteSlot = refuseUnreadable((request: WriteRequest<StoredOf<'groups/slots'>>) => {
  const { path, id, playerId, before, after, now, getBefore } = request;
  const groupId = path[1]!;
  const group = groupIn(getBefore, groupId);
  if (!after || !group || !isGroupMember(group, playerId)) return false;
  const next = groupSlotShape.read(after);
  if (!before) return next.groupId === groupId && isBoughtCanvas(request, next);
  const slot = groupSlotShape.read(before);
  const moves = [
    mayClaim(slot) && drawnBy(playerId),
    isDrawing(slot, playerId) && emptied(slot),
    slot.state === 'guess' && answerIn(request, groupId, id, slot.turnDrawingKey)?.turn,
  ];
  return (
    changesOnly(request, 'state', 'turn', 'turnDrawingKey', 'expired', 'turnTs', 'updatedAt') &&
    sameValue(after.turnTs, now) &&
    sameValue(after.updatedAt, now) &&
    moves.some((turn) => turn && sameRecord(turn, turnIn(next)))
  );
});

export const mayWriteGuesses = refuseUnreadable((request) => {
  const [, groupId, , slotId] = request.path;
  return answerIn(request, groupId!, slotId!, request.id) !== undefined;
});

/**
 * Players may store for themselves that they have started or skipped a drawing. Other changes must be part of an
 * attempt.
 */
export const mayWriteOwnGuess = refuseUnreadable((request) => {
  const { path, id, playerId, before, after } = request;
  if (id !== playerId || !after) return false;
  const next = groupGuessDataShape.read(after);
  const { groupId, slotId } = next;
  const own = before ? groupGuessDataShape.read(before) : { ...emptyGroupGuessData, groupId, slotId };
  return (
    sameOwn({ ...own, skipped: next.skipped }, next) ||
    answerIn(request, groupId, slotId, path[1]!) !== undefined
  );
});

export const isGroupDrawing = (data: StoredMap): boolean => {
  const drawing = readable(() => drawingCaptionShape.read(data));
  return drawing !== undefined && wordRewardPoints(drawing.meta.word) <= maxWordPoints;
};

/** A drawing in a group can't be changed. Its artist and the group's admins may move it to the archive and back. */
export const mayChangeGroupDrawing = refuseUnreadable((request: WriteRequest<StoredOf<'drawings_v3'>>) => {
  const { playerId, before, after, getBefore } = request;
  if (!before || !after || !changesOnly(request, 'archived')) return false;
  if (after.archived && after.archived !== true) return false;
  const group = groupIn(getBefore, String(before.gid));
  return before.pid === playerId || (group !== undefined && isGroupAdmin(group, playerId));
});
