import type { StoredMap } from '../backend/Documents';
import { fromText, toText } from '../backend/shared/values';
import { saveItem } from '../backend/storage';
import type { DrawingFacts } from '../drawScreen/drawingAnalytics';
import type { EndedGuess } from '../guessing/logGuess';
import { asFields } from '../records/fields';
import { type GameData, gameDataToJson, readGameData } from '../records/GameData';
import { type GuessRecord, guessRecordToJson, readGuessRecord } from '../records/GuessRecord';
import type { Word } from '../records/Word';
import type { EventProperties } from '../registry/contracts/AppAnalytics';
import type { DrawingKey } from '../registry/contracts/GroupPlayService';
import { pendingMovePrefix, pendingMoveStorage as storage } from './pendingMoveKeys';

type StoredFacts = Omit<DrawingFacts, 'suggestedColors'> & { readonly suggestedColors: readonly number[] };

export interface PendingDrawing {
  readonly type: 'drawing';
  readonly drawingId: string;
  /** Missing in a move that an older version saved. Its drawing is stored already, or still in the outbox. */
  readonly drawing?: StoredMap;
  /** Undefined for a random match whose opponent hasn't been found yet. */
  readonly game?: GameData;
  readonly isNewGame: boolean;
  readonly matchId: string;
  readonly facts: StoredFacts;
}
/** A drawing for a group's canvas. */
interface PendingGroupDrawing {
  readonly type: 'groupDrawing';
  readonly drawingId: string;
  readonly drawing: StoredMap;
  readonly place: EventProperties;
  readonly facts: StoredFacts;
}
interface PendingGuess {
  readonly type: 'guess';
  readonly gameId: string;
  readonly word: Omit<Word, 'colors'>;
  readonly record: GuessRecord;
  /** Missing in a guess that an older version saved. It paid the rewards only after the guess was stored. */
  readonly isPaidWhenStored?: true;
}
/** Saved only by older versions, once the request that ends the turn was sent. `word` is set if it was guessed. */
interface PendingPlayback {
  readonly type: 'playback';
  readonly gameId: string;
  readonly drawingId: string;
  readonly word?: Omit<Word, 'colors'>;
}
/** Only right guesses are saved. After giving up the player can simply give up again. */
interface PendingGroupGuess {
  readonly type: 'groupGuess';
  readonly drawing: DrawingKey;
  readonly guess: Omit<EndedGuess, 'attempts' | 'word'> & { readonly word: Omit<Word, 'colors'> };
}

/** A move with everything that is needed to send it after a restart of the game. */
export type PendingMove =
  PendingDrawing | PendingGroupDrawing | PendingGuess | PendingGroupGuess | PendingPlayback;

/** Each game has one saved move: a newer one replaces one that was never sent. */
export const moveKey = (playerId: string, move: PendingMove): string =>
  pendingMovePrefix(playerId) + moveTargetId(move);

function moveTargetId(move: PendingMove): string {
  if (move.type === 'groupDrawing') return move.drawingId;
  if (move.type === 'groupGuess') return move.drawing.id;
  return move.type === 'drawing' ? (move.game?.id ?? move.matchId) : move.gameId;
}

/** Saves a move on the phone until it is stored and paid for, since the game may be closed earlier. */
export function savePendingMove(key: string, move: PendingMove): void {
  saveItem(storage, key, toText({ ...move, ...storedParts(move) }));
}

/**
 * Returns the records in their stored form, so that the next version of the game can read them like older documents.
 */
function storedParts(move: PendingMove) {
  if (move.type === 'drawing' && move.game) return { game: gameDataToJson(move.game) };
  if (move.type === 'guess') return { record: guessRecordToJson(move.record) };
  return undefined;
}

export const removePendingMove = (key: string): void => storage.removeItem(key);

export function readPendingMove(key: string): PendingMove | undefined {
  const text = storage.getItem(key);
  if (text === null) return undefined;
  const kept = fromText(text) as StoredMap;
  const { game, record } = kept;
  return {
    ...kept,
    ...(game !== undefined && { game: readGameData(asFields(game)) }),
    ...(record !== undefined && { record: readGuessRecord(asFields(record)) }),
  } as unknown as PendingMove;
}
