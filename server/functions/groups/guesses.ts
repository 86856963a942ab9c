import { increment } from '../../../src/backend/Documents';
import { Timestamp } from '../../../src/backend/Timestamp';
import { drawingLifetime, turnOf } from '../../../src/data/groups/canvasRules';
import { artistShare, groupGuessPoints } from '../../../src/data/groups/guessRules';
import { collectionPath, documentPath } from '../../../src/records/documentPath';
import { groupChatMessageTypes } from '../../../src/records/enumerations';
import {
  type GroupSlot,
  groupGuessDataShape,
  type SlotGuessData,
  slotGuessDataShape,
} from '../../../src/records/groups/GroupSlot';
import { where } from '../../../src/records/where';
import { day } from '../../../src/state/durations';
import type { OpenCommit } from '../../documents/Commits';
import { countFor } from '../countFor';
import type { Reacting } from '../Functions';
import { changeMember, changeSlot, slotAt } from './canvasDocuments';
import { earnPoints } from './earnPoints';
import { postGroupEvent, sendInboxMessage } from './news';

/** Updates points, streaks and the group's chat after a member has solved a drawing. */

export function followGuesses({ path, before, after, documents }: Reacting<'groups/slots/guess_data'>): void {
  if (!before || !after) return;
  const [, groupId, , slotId, , drawingId] = path as [string, string, string, string, string, string];
  const [old, guesses] = [slotGuessDataShape.read(before), slotGuessDataShape.read(after)];
  const position = guesses.guessedPlayers.length;
  if (position <= old.guessedPlayers.length || !guesses.firstGuess) return;
  const { artistId, lastGuessBy: guesserId } = guesses;
  countFor(documents, guesserId, 'guessing');
  countFor(documents, guesserId, 'guessSuccess');
  if (!old.firstGuess) {
    countFor(documents, artistId, 'drawingsGuessed');
    const slot = slotAt(documents, groupId, slotId);
    if (slot) winDrawing(documents, slot, guesses);
  }
  postGroupEvent(documents, groupId, 'guess', {
    senderId: artistId,
    drawingKey: drawingId,
    likeChats: undefined,
    guesserId,
    position,
  });
}

function winDrawing(documents: OpenCommit, slot: GroupSlot, guesses: SlotGuessData): void {
  const { groupId } = slot;
  const { firstGuess: guesserId, artistId } = guesses;
  const group = documents.get(documentPath('groups', groupId));
  const streak = Number(group?.currentStreak ?? 0) + 1;
  documents.update(documentPath('groups', groupId), {
    currentStreak: streak,
    maxStreak: Math.max(streak, Number(group?.maxStreak ?? 0)),
  });
  const slotStreak = slot.currentStreak + 1;
  changeSlot(documents, slot, {
    currentStreak: slotStreak,
    maxStreak: Math.max(slotStreak, slot.maxStreak),
    guessCount: slot.guessCount + 1,
  });
  changeMember(documents, groupId, guesserId, {
    guessCount: increment(1),
    contributionStreak: increment(1),
  });
  earnPoints(documents, groupId, guesserId, groupGuessPoints(guesses, true));
  if (!documents.get(documentPath('groups/members', groupId, artistId))) return;
  const share = artistShare(guesses);
  const raceId = earnPoints(documents, groupId, artistId, share);
  sendInboxMessage(documents, artistId, 'lbPoints', { groupId, guesserId, raceId, points: share });
}

/** Subtracts the points for a give-up. Each one costs the same. */
export function chargeGiveUp({ path, before, after, documents }: Reacting<'drawings_v3/group_guess'>): void {
  const own = after && groupGuessDataShape.read(after);
  const earlier = before ? groupGuessDataShape.read(before).giveupCount : 0;
  if (!own || own.giveupCount <= earlier) return;
  const [, drawingId, , playerId] = path as [string, string, string, string];
  const guesses = slotGuessDataShape.read(
    documents.get(documentPath('groups/slots/guess_data', own.groupId, own.slotId, drawingId)),
  );
  const points = groupGuessPoints(guesses, false);
  changeMember(documents, own.groupId, playerId, {
    lifeTimePoints: increment(-points),
    contributionStreak: 0,
  });
  postGroupEvent(documents, own.groupId, 'attemptedGuess', {
    senderId: guesses.artistId,
    drawingKey: drawingId,
    likeChats: undefined,
    points,
    guesserId: playerId,
  });
}

/**
 * Broken streaks in a day after which a group's members get no message about the next one. Otherwise a few who play with
 * each other could fill the inboxes of all others, until these can't be loaded any more.
 */
const maxBroken = 20;

const hasBrokenMany = (documents: OpenCommit, groupId: string): boolean =>
  documents.peek({
    collection: collectionPath('groups/group_chat', groupId),
    where: [
      where('groups/group_chat', 'type', '==', groupChatMessageTypes.groupStreakBroken),
      where('groups/group_chat', 'time', '>', Timestamp.fromMillis(documents.now.toMillis() - day)),
    ],
    orderBy: [{ field: ['time'], descending: true }],
    limit: maxBroken,
  }).length >= maxBroken;

/** Ends the group's streak after a drawing that no member has solved. */
export function loseDrawing(documents: OpenCommit, slot: GroupSlot): void {
  const { groupId, id: slotId, turn: artistId, turnDrawingKey: drawingId } = slot;
  const group = documents.get(documentPath('groups', groupId));
  if (!group) return;
  const streak = Number(group.currentStreak ?? 0);
  documents.update(documentPath('groups', groupId), { currentStreak: 0 });
  changeSlot(documents, slot, { currentStreak: 0 });
  const members = documents.query({ collection: collectionPath('groups/members', groupId) });
  for (const { id, data } of members) {
    if (data.contributionStreak) changeMember(documents, groupId, id, { contributionStreak: 0 });
  }
  const isExpired = documents.now.toMillis() >= turnOf(slot) + drawingLifetime;
  const drawing = { senderId: artistId, drawingKey: drawingId, likeChats: undefined };
  postGroupEvent(documents, groupId, isExpired ? 'drawingExpire' : 'drawingFail', drawing);
  if (streak === 0) return;
  const isTold = !hasBrokenMany(documents, groupId);
  postGroupEvent(documents, groupId, 'groupStreakBroken', { streak });
  if (!isTold) return;
  const reason = isExpired ? 'groupDrawingExpired' : 'groupDrawingFailed';
  for (const { id } of members) {
    sendInboxMessage(documents, id, 'streakBreak', {
      reason,
      groupId,
      slotId,
      drawingId,
      currentStreak: streak,
    });
  }
}
