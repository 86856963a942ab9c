import { BackendError } from '../../../src/backend/BackendError';
import { deleteField, increment } from '../../../src/backend/Documents';
import { Timestamp } from '../../../src/backend/Timestamp';
import {
  boughtDrawings,
  drawingLifetime,
  emptied,
  heartbeatTimeout,
  isBoughtCanvas,
  isDrawing,
  mayBuyCanvas,
  showing,
  turnOf,
} from '../../../src/data/groups/canvasRules';
import { turnChanges } from '../../../src/data/groups/turnChanges';
import { collectionPath, documentPath } from '../../../src/records/documentPath';
import { readMap } from '../../../src/records/fields';
import {
  canvasDeadlineShape,
  emptySlotGuessData,
  type GroupSlot,
  groupSlotShape,
  heartbeatShape,
  slotGuessDataShape,
} from '../../../src/records/groups/GroupSlot';
import { wordFromJson, wordRewardPoints } from '../../../src/records/Word';
import { where } from '../../../src/records/where';
import type { OpenCommit } from '../../documents/Commits';
import { dueIds } from '../dueIds';
import type { FunctionScope, FunctionTopic, Reacting } from '../Functions';
import { changeMember, changeSlot, slotAt, slotsInUse } from './canvasDocuments';
import { chargeGiveUp, followGuesses, loseDrawing } from './guesses';
import { postGroupEvent } from './news';

/** Most turns that a player has in a group at the same time: players may draw on two phones. */
const maxTurns = 2;

/**
 * Puts a new drawing up on its canvas. If the turn has ended already, the drawing is removed from the group and stays
 * with its artist.
 */
function takeDrawing({ path, before, after, documents }: Reacting<'drawings_v3'>): void {
  if (typeof after?.sid !== 'string' || typeof before?.sid === 'string') return;
  const [id, groupId, artistId] = [path[1]!, String(after.gid), String(after.pid)];
  const slot = slotAt(documents, groupId, after.sid);
  if (!slot || !isDrawing(slot, artistId, Number(after.tts))) {
    documents.update(documentPath('drawings_v3', id), { gid: deleteField(), sid: deleteField() });
    return;
  }
  const word = wordFromJson(readMap(readMap(after, 'meta'), 'w'));
  const wordPoints = wordRewardPoints(word);
  changeSlot(documents, slot, { ...turnChanges(showing(id, artistId)), drawCount: slot.drawCount + 1 });
  documents.set(
    documentPath('groups/slots/guess_data', groupId, slot.id, id),
    slotGuessDataShape.write({ ...emptySlotGuessData, artistId, wordPoints }),
  );
  changeMember(documents, groupId, artistId, { drawingCount: increment(1) });
  const drawing = { senderId: artistId, drawingKey: id, likeChats: undefined };
  postGroupEvent(documents, groupId, 'drawingSent', { ...drawing, slotId: slot.id });
}

const deadlinePath = ({ groupId, id }: GroupSlot) => documentPath('canvas_deadlines', `${groupId}.${id}`);

/** Stores when the current turn times out. */
function setDeadline(documents: OpenCommit, slot: GroupSlot): void {
  const { groupId, id, state } = slot;
  const path = deadlinePath(slot);
  if (state === 'empty') {
    documents.delete(path);
    return;
  }
  const wait = state === 'guess' ? drawingLifetime : heartbeatTimeout;
  const dueAt = Timestamp.fromMillis(documents.now.toMillis() + wait);
  documents.set(path, canvasDeadlineShape.write({ groupId, slotId: id, dueAt }));
}

function followCanvas({ before, after, documents }: Reacting<'groups/slots'>): void {
  const slot = after && groupSlotShape.read(after);
  const old = before && groupSlotShape.read(before);
  if (!slot) {
    if (old) documents.delete(deadlinePath(old));
    return;
  }
  if (!old) {
    if (isBoughtCanvas(slot)) welcomeCanvas(documents, slot);
    return;
  }
  // Two moves may have the same millisecond, so the state is compared, too.
  if (turnOf(old) === turnOf(slot) && old.state === slot.state) return;
  setDeadline(documents, slot);
  if (slot.state === 'draw') limitTurns(documents, slot);
  if (old.state === 'guess' && slot.state === 'empty') {
    const guesses = documents.get(
      documentPath('groups/slots/guess_data', old.groupId, old.id, old.turnDrawingKey),
    );
    if (!guesses?.firstGuess) loseDrawing(documents, old);
  }
}

function welcomeCanvas(documents: OpenCommit, { groupId, id, boughtBy = '' }: GroupSlot): void {
  const others = slotsInUse(documents, groupId).filter((slot) => slot.id !== id);
  if (!mayBuyCanvas(others)) {
    throw new BackendError('failed-precondition', 'The group has bought canvases enough');
  }
  const bought = { senderId: boughtBy, canvasDrawings: boughtDrawings };
  postGroupEvent(documents, groupId, 'newCanvasAdded', bought);
}

/** Returns the canvases that the player is drawing on. */
function turnsOf(documents: OpenCommit, groupId: string, playerId: string): GroupSlot[] {
  const collection = collectionPath('groups/slots', groupId);
  return documents
    .query({ collection, where: [where('groups/slots', 'turn', '==', playerId)] })
    .map(({ data }) => groupSlotShape.read(data))
    .filter(({ state }) => state === 'draw');
}

const freeCanvas = (documents: OpenCommit, slot: GroupSlot): void =>
  changeSlot(documents, slot, turnChanges(emptied(slot)));

/**
 * Frees the canvases that a player with too many turns has left alone for longest. Otherwise one member could keep all
 * canvases of a group.
 */
function limitTurns(documents: OpenCommit, { groupId, turn }: GroupSlot): void {
  const turns = turnsOf(documents, groupId, turn);
  if (turns.length <= maxTurns) return;
  const endOf = (slot: GroupSlot): number => {
    const deadline = documents.get(deadlinePath(slot));
    return deadline ? canvasDeadlineShape.read(deadline).dueAt.toMillis() : 0;
  };
  turns.sort((one, other) => endOf(one) - endOf(other));
  for (const slot of turns.slice(0, -maxTurns)) freeCanvas(documents, slot);
}

/** Frees the canvases of players who left the group. */
function freeTurns({ path, before, after, documents }: Reacting<'groups'>): void {
  const [old, members] = [before, after].map((group) => group?.memberIds);
  if (!Array.isArray(old) || !Array.isArray(members)) return;
  for (const playerId of old) {
    if (members.includes(playerId)) continue;
    for (const slot of turnsOf(documents, path[1]!, String(playerId))) freeCanvas(documents, slot);
  }
}

function hearHeartbeat({ path, after, documents }: Reacting<'heartbeats'>): void {
  if (after?.type !== 'groupDraw') return;
  const { gid, sid, tts } = heartbeatShape.read(after);
  const slot = slotAt(documents, gid, sid);
  if (slot && isDrawing(slot, path[1]!, tts)) setDeadline(documents, slot);
}

/** Returns the canvases whose turn has timed out. */
const overdue = ({ documents }: FunctionScope, failed: ReadonlySet<string>): string[] =>
  dueIds(
    documents,
    collectionPath('canvas_deadlines'),
    where('canvas_deadlines', 'dueAt', '<=', documents.now),
    failed,
  );

/** Frees a canvas whose turn has timed out. */
function endTurn({ documents }: FunctionScope, id: string): void {
  const path = documentPath('canvas_deadlines', id);
  const deadline = documents.get(path);
  if (!deadline) return;
  const { groupId, slotId, dueAt } = canvasDeadlineShape.read(deadline);
  if (dueAt.compare(documents.now) > 0) return;
  documents.delete(path);
  const slot = documents.get(documentPath('groups', groupId)) && slotAt(documents, groupId, slotId);
  if (slot) freeCanvas(documents, slot);
}

export const endingTurns = 'end canvas turns';

export const canvases: FunctionTopic = {
  reactions: [
    { on: 'drawings_v3', run: takeDrawing },
    { on: 'drawings_v3/group_guess', run: chargeGiveUp },
    { on: 'groups/slots/guess_data', run: followGuesses },
    { on: 'groups/slots', run: followCanvas },
    { on: 'groups', run: freeTurns },
    { on: 'heartbeats', run: hearHeartbeat },
  ],
  jobs: [{ name: endingTurns, everySeconds: 10, due: overdue, run: endTurn }],
};
