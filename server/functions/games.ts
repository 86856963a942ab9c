import { BackendError } from '../../src/backend/BackendError';
import { arrayRemove } from '../../src/backend/Documents';
import { isStoredMap } from '../../src/backend/shared/values';
import { opponentIdOf } from '../../src/data/games/turnRules';
import { announcedGameShape } from '../../src/records/backendRecords';
import type { CanvasState } from '../../src/records/CanvasData';
import { collectionPath, documentPath } from '../../src/records/documentPath';
import { readGameData } from '../../src/records/GameData';
import { where } from '../../src/records/where';
import type { OpenCommit } from '../documents/Commits';
import { isRobot } from '../robots/robotList';
import type { FunctionTopic, Reacting } from './Functions';
import { nameOf } from './nameOf';
import { gamesBetween, playTogether } from './playTogether';

/** Returns the notification's text from the guess record, which is stored together with the turn. */
function guessNews(documents: OpenCommit, drawingKey: string, guesserId: string): string {
  const record =
    drawingKey && documents.get(documentPath('drawings_v3/guess_records', drawingKey, guesserId));
  const result = record ? record.result : undefined;
  if (!isStoredMap(result)) return 'has played your drawing. See how it went!';
  return result.guessed === true
    ? 'has guessed your drawing. See how!'
    : 'could not guess your drawing. See how it went!';
}

/**
 * Returns true for the first game that a player starts with the other one on a day. Otherwise strangers could flood others
 * with notifications by deleting a game and starting it again, and leave no game to block them in.
 */
function mayAnnounce(documents: OpenCommit, starterId: string, playerId: string): boolean {
  const path = documentPath('announced_games', `${starterId}.${playerId}`);
  if (documents.get(path)) return false;
  documents.set(path, announcedGameShape.write({ playerId, at: documents.now }));
  return true;
}

/** Notifies players when they have received a drawing, or when theirs was guessed. */
function announceTurn({ before, after, documents, notify }: Reacting<'games_v1'>): void {
  if (after?.status !== 'active') return;
  const game = readGameData(after);
  const old = before && readGameData(before);
  const turnedTo = (playerId: string, state: CanvasState) =>
    game.canvasData[playerId]?.state === state && old?.canvasData[playerId]?.state !== state;
  for (const playerId of game.players) {
    const opponentId = opponentIdOf(game, playerId);
    const news = turnedTo(opponentId, 'guess')
      ? 'has sent you a drawing to guess!'
      : turnedTo(playerId, 'playback') &&
        guessNews(documents, game.canvasData[playerId]?.currentDrawingKey ?? '', opponentId);
    if (!news) continue;
    // In a random match it is either player's turn. Who has asked for one hears of it every time.
    if (!before && game.turn === playerId && !mayAnnounce(documents, opponentId, playerId)) continue;
    const body = `${nameOf(documents, opponentId)} ${news}`;
    notify(playerId, { title: 'Scrawlix Me', body, data: { gameId: game.id } });
  }
}

/**
 * Refuses a new game if one player has blocked the other, even if their phone doesn't know that yet, or if its
 * creator has already started one with the same opponent. If two players start a game with each other at the same
 * time, both games stay, so that neither loses a drawing.
 */
function refuseSecond({ path, before, after, documents }: Reacting<'games_v1'>): void {
  if (before || after?.status !== 'active') return;
  const { players, createdBy } = readGameData(after);
  const [one = '', other = ''] = players;
  if (playTogether(documents, one, other, 'blocked')) {
    throw new BackendError('permission-denied', 'One of the players has blocked the other', 'blocked');
  }
  // Several games with the same robot are allowed, since there are few robots and players who wait for a match get
  // one.
  if (players.some(isRobot)) return;
  const begun = documents.peek({
    collection: collectionPath('games_v1'),
    where: [
      gamesBetween(one, other),
      where('games_v1', 'status', '==', 'active'),
      where('games_v1', 'createdBy', '==', createdBy),
    ],
    limit: 2,
  });
  if (begun.some(({ id }) => id !== path[1])) {
    throw new BackendError('permission-denied', 'The player has a game with the other already', 'playing');
  }
}

/** Ends the other games of two players when one blocks the other. If both started one at the same time, they have two. */
function endOtherGames({ before, after, documents }: Reacting<'games_v1'>): void {
  if (after?.status !== 'blocked' || before?.status === 'blocked') return;
  const [one = '', other = ''] = readGameData(after).players;
  const active = where('games_v1', 'status', '==', 'active');
  const others = documents.query({
    collection: collectionPath('games_v1'),
    where: [gamesBetween(one, other), active],
  });
  for (const { id } of others) documents.update(documentPath('games_v1', id), { status: 'blocked' });
}

/**
 * Removes a deleted game from its players' lists. The phone that deletes it only changes its own player's list, and
 * the other one would grow for ever.
 */
function forgetDeletedGame({ path, before, after, documents }: Reacting<'games_v1'>): void {
  if (after || !Array.isArray(before?.players)) return;
  for (const playerId of before.players) {
    const list = documentPath('users/games', String(playerId), 'gameList');
    if (documents.get(list)) documents.update(list, { gameIds: arrayRemove(path[1]!) });
  }
}

export const games: FunctionTopic = {
  reactions: [
    { on: 'games_v1', run: refuseSecond },
    { on: 'games_v1', run: announceTurn },
    { on: 'games_v1', run: endOtherGames },
    { on: 'games_v1', run: forgetDeletedGame },
  ],
};
