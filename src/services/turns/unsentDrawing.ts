import { EMPTY, firstValueFrom } from 'rxjs';
import { fromText, toText } from '../../backend/shared/values';
import { browserStorage, keysIn, saveItem } from '../../backend/storage';
import { GameModel } from '../../data/games/GameModel';
import { loadMyDrawing } from '../../data/games/turnDrawings';
import { opponentIdOf } from '../../data/games/turnRules';
import { asFields, type Fields } from '../../records/fields';
import { type GameData, gameShape } from '../../records/GameData';
import { type Group, groupShape } from '../../records/groups/Group';
import type { UnsentBoard } from '../../records/UnsentBoard';
import { type Word, wordShape } from '../../records/Word';
import { GamesService } from '../../registry/contracts/GamesService';
import type { TurnKey } from '../../registry/contracts/GroupPlayService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { Players } from '../../registry/contracts/Players';
import { service } from '../../registry/services';
import type { Release } from '../../state/Disposer';
import { seizeTabLock, takeTabLock } from '../../state/tabLocks';
import { appNavigator } from '../../ui/navigation/Navigator';
import { showToast } from '../../ui/overlays/toasts';

/** The game or group of a drawing, with everything that is needed to open it again after a restart of the app. */
export type DrawnFor =
  | { readonly game: GameData; readonly isNewGame: boolean }
  | { readonly group: Group; readonly turn: TurnKey }
  /** For an opponent who is still to be found. */
  | 'anybody';

/** Saves a drawing on the phone until it is sent or given up. */
export interface DrawingDraft {
  /** Called by the page that shows the drawing. `onLost` runs when the drawing is opened in another tab instead. */
  hold(onLost: () => void): Release;
  /** Returns the drawing of this word that was saved before a restart of the app. */
  read(): UnsentBoard | undefined;
  /** Returns false if the phone's storage is full. */
  save(board: UnsentBoard): boolean;
  remove(): void;
}

interface Unsent {
  readonly drawnFor: DrawnFor;
  readonly word: Word;
  readonly board: UnsentBoard;
}

const storage = browserStorage();
/** Id of a drawing that is opened automatically, until its page shows. One that fails must not be opened at each start. */
const openingKey = 'draw.opening';
const prefix = (playerId = service(OwnPlayer).playerId) => `draw.${playerId}.`;

/** Returns the id that unfinished turns have in `about`: that of the opponent, or in groups that of the canvas. */
function aboutOf(drawnFor: DrawnFor): string {
  if (drawnFor === 'anybody') return '';
  if ('turn' in drawnFor) return drawnFor.turn.slotId;
  return opponentIdOf(drawnFor.game, service(OwnPlayer).playerId);
}

/** Writes records in the backend's format, so that later versions of the game can read them like older documents. */
function write({ drawnFor, word, board }: Unsent): string {
  const stored =
    drawnFor === 'anybody'
      ? {}
      : 'game' in drawnFor
        ? { ...drawnFor, game: gameShape.write(drawnFor.game) }
        : { ...drawnFor, group: groupShape.write(drawnFor.group) };
  return toText({ ...stored, word: wordShape.write(word), colors: [...(word.colors ?? [])], board });
}

function readDrawnFor({ game, isNewGame, group, turn }: Fields): DrawnFor {
  if (game) return { game: gameShape.read(game), isNewGame: isNewGame === true };
  return group ? { group: groupShape.read(group), turn: turn as TurnKey } : 'anybody';
}

function read(key: string): Unsent | undefined {
  try {
    const text = storage.getItem(key);
    if (text === null) return undefined;
    const { word, colors, board, ...drawnFor } = asFields(fromText(text));
    return {
      drawnFor: readDrawnFor(drawnFor),
      word: { ...wordShape.read(word), colors: new Set(colors as number[]) },
      board: board as UnsentBoard,
    };
  } catch (error) {
    console.error('An unsent drawing cannot be read', error);
    storage.removeItem(key);
    return undefined;
  }
}

export function drawingDraft(drawnFor: DrawnFor, word: Word): DrawingDraft {
  const key = prefix() + aboutOf(drawnFor);
  // True after another tab has opened the drawing. This one must not overwrite or delete what that one saves.
  let isLost = false;
  let isWarned = false;
  return {
    hold(onLost) {
      storage.removeItem(openingKey);
      return seizeTabLock(key, () => {
        isLost = true;
        onLost();
      });
    },
    read() {
      const unsent = read(key);
      return unsent?.word.word === word.word ? unsent.board : undefined;
    },
    save(board) {
      const isSaved = isLost || saveItem(storage, key, write({ drawnFor, word, board }));
      if (!isSaved && board.drawn && !isWarned) {
        isWarned = true;
        showToast('Your phone is full. Send your drawing before you close the game.');
      }
      return isSaved;
    },
    remove: () => {
      if (!isLost) storage.removeItem(key);
    },
  };
}

/** Returns the word of the drawing that was begun for this opponent, or on this canvas. */
export const unsentWord = (about: string): Word | undefined => read(prefix() + about)?.word;

/** Discards the drawing that was begun in this game, which the player ends. */
export const discardDrawing = ({ playerId, opponentId }: GameModel): void =>
  storage.removeItem(prefix(playerId) + opponentId);

/**
 * Discards the drawing that was begun for this opponent if the player has drawn the same word on another phone since
 * then: the opponent would guess it at once.
 */
export async function discardRepeatedDrawing(game: GameModel): Promise<void> {
  const key = prefix(game.playerId) + game.opponentId;
  const { drawnFor, word } = read(key) ?? {};
  if (!drawnFor || drawnFor === 'anybody' || !('game' in drawnFor)) return;
  const lastOf = (data?: GameData) => data?.canvasData[game.playerId]?.currentDrawingKey;
  if (lastOf(drawnFor.game) === lastOf(game.game)) return;
  try {
    const last = await loadMyDrawing(game);
    if (last.meta.word.word === word?.word) storage.removeItem(key);
  } catch (error) {
    console.error('The last drawing cannot be read', error);
  }
}

/**
 * Returns a function that opens the drawing on which the player was working when the app was closed or ended by the
 * phone.
 */
export async function findUnsentDrawing(): Promise<(() => void) | undefined> {
  for (const key of keysIn(storage, prefix())) {
    const unsent = read(key);
    if (!unsent || unsent.board.drawingId === storage.getItem(openingKey)) continue;
    // Only the word is chosen: it waits until the player opens the game or canvas.
    if (!unsent.board.drawn && !unsent.board.inspiration) continue;
    const release = await takeTabLock(key);
    release?.();
    // Another tab is showing this drawing.
    if (!release) continue;
    const open = await openerOf(unsent);
    if (!open) continue;
    return () => {
      saveItem(storage, openingKey, unsent.board.drawingId);
      open();
    };
  }
  return undefined;
}

async function openerOf({ drawnFor, word }: Unsent): Promise<(() => void) | undefined> {
  const { playerId } = service(OwnPlayer);
  const watchPlayer = (id: string) => service(Players).playerStream(id);
  if (drawnFor === 'anybody') {
    const game = new GameModel(playerId, undefined, () => EMPTY);
    return () => void appNavigator.push('/draw', [game, word, true, true]);
  }
  if ('group' in drawnFor) {
    const { group, turn } = drawnFor;
    return () => void appNavigator.push('/groupDrawingScreen', [group, turn, word]);
  }
  const games = service(GamesService);
  await firstValueFrom(games.gameList);
  const found = games.findGame(opponentIdOf(drawnFor.game, playerId));
  // The player has made this move on another phone. The drawing is used for the next one.
  if (found && found.myCanvasState !== 'draw') return undefined;
  if (found) {
    await discardRepeatedDrawing(found);
    if (!unsentWord(found.opponentId)) return undefined;
  }
  const isNewGame = !found && drawnFor.isNewGame;
  const game =
    found ??
    (isNewGame
      ? games.restoreGame(drawnFor.game)
      : // Deleted meanwhile: the page says so, and offers to save the drawing.
        new GameModel(playerId, drawnFor.game, watchPlayer, 'gone'));
  return () => void appNavigator.push('/draw', [game, word, false, isNewGame]);
}
