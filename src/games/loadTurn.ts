import { isNetworkFailure } from '../backend/BackendError';
import type { GameModel } from '../data/games/GameModel';
import { fetchGameDrawing, loadMyDrawing, loadOpponentGuessRecord } from '../data/games/turnDrawings';
import type { GameDrawing } from '../records/DrawingData';
import type { GuessRecord } from '../records/GuessRecord';
import { openDrawing } from '../services/games/openDrawing';
import { discardRepeatedDrawing } from '../services/turns/unsentDrawing';
import { appNavigator } from '../ui/navigation/Navigator';

/** The player's next turn in a game, with everything that its page shows. */
export type OpenableTurn =
  | { readonly type: 'draw'; readonly game: GameModel; readonly isNewGame: boolean }
  | { readonly type: 'guess'; readonly game: GameModel; readonly drawing: GameDrawing }
  | {
      readonly type: 'playback';
      readonly game: GameModel;
      readonly drawing: GameDrawing;
      readonly record: GuessRecord;
    };

export type LoadedTurn =
  | OpenableTurn
  /** It is the opponent's turn. */
  | { readonly type: 'wait'; readonly game: GameModel }
  /** The opponent's guess can't be replayed. The player may skip it. */
  | { readonly type: 'replayLost'; readonly game: GameModel };

export async function loadTurn(game: GameModel, isNewGame = false): Promise<LoadedTurn> {
  switch (game.myCanvasState) {
    case 'draw':
      await discardRepeatedDrawing(game);
      return { type: 'draw', game, isNewGame };
    case 'guess':
      return { type: 'guess', game, drawing: await fetchGameDrawing(game) };
    case 'playback': {
      const [drawing, record] = await Promise.all([
        loadMyDrawing(game).catch((error: unknown) => {
          // The backend can't be reached, but the drawing exists. Skipping the replay now would cost the player its
          // coins.
          if (isNetworkFailure(error)) throw error;
          console.error('The own drawing cannot be read', error);
          return undefined;
        }),
        loadOpponentGuessRecord(game),
      ]);
      if (!drawing || !record.ok) return { type: 'replayLost', game };
      return { type: 'playback', game, drawing, record: record.value };
    }
    default:
      return { type: 'wait', game };
  }
}

/** Replaces the top page with the page of this turn. */
export function openTurn(turn: OpenableTurn): void {
  const { game } = turn;
  if (turn.type === 'draw') openDrawing(game, false, turn.isNewGame);
  else if (turn.type === 'guess') void appNavigator.replace('/guess', [game, turn.drawing]);
  else void appNavigator.replace('/playback', [game, turn.drawing, turn.record]);
}
