import { DrawingBoard } from '../drawing/DrawingBoard';
import { BoardStage } from '../guessing/board/BoardStage';
import { revealLetterAt } from '../guessing/board/boostSteps';
import { isBoardSolved, newTileBoard } from '../guessing/board/TileBoard';
import type { GameDrawing } from '../records/DrawingData';
import { TrackingFtueStep } from '../records/tracking';
import { logFtueStep } from '../services/analytics/logFtueStep';
import { Bloc } from '../state/Bloc';
import type { WonCoins } from '../ui/celebration/useCoinPrize';
import { earnPracticeCoins } from './earnPracticeCoins';

export type PracticeWatchState =
  | { readonly type: 'WatchStartState' }
  /** The word is complete and the player has earned the coins. */
  | { readonly type: 'WatchSolvedState'; readonly coins: WonCoins };

export type PracticeWatchEvent =
  | { readonly type: 'WatchPlaybackEvent' }
  /** Pencilo places the letter of this slot. */
  | { readonly type: 'ArtistLetterEvent'; readonly slot: number }
  | { readonly type: 'WatchSolvedEvent' };

const startPause = 500;
const firstLook = 3000;
const solvedPause = 2000;

/** Pencilo guesses the player's drawing letter by letter, and always solves it. */
export class PracticeWatchBloc extends Bloc<PracticeWatchEvent, PracticeWatchState> {
  readonly replay: DrawingBoard;
  readonly stage: BoardStage;

  constructor(readonly drawing: GameDrawing) {
    super({ type: 'WatchStartState' });
    this.replay = new DrawingBoard(drawing);
    this.stage = new BoardStage(newTileBoard(drawing.meta.word.word));
    this.resources.add(() => this.replay.close());
    this.resources.add(() => this.stage.close());
    this.resources.after(startPause, () => this.add({ type: 'WatchPlaybackEvent' }));
  }

  begin(): void {
    logFtueStep(TrackingFtueStep.playbackStart);
  }

  protected handle(event: PracticeWatchEvent): void {
    switch (event.type) {
      case 'WatchPlaybackEvent':
        void this.replay.playDrawing();
        this.resources.after(firstLook, () => this.findLetter(0));
        break;
      case 'ArtistLetterEvent':
        this.stage.apply(revealLetterAt(this.stage.board, event.slot));
        if (isBoardSolved(this.stage.board)) {
          this.replay.skipReplayWaits();
          this.resources.after(solvedPause, () => this.add({ type: 'WatchSolvedEvent' }));
        } else {
          this.findLetter(event.slot + 1);
        }
        break;
      case 'WatchSolvedEvent': {
        const coins = earnPracticeCoins(this.drawing.meta.word);
        logFtueStep(TrackingFtueStep.playbackComplete);
        this.emit({ type: 'WatchSolvedState', coins });
      }
    }
  }

  private findLetter(slot: number): void {
    const thinking = 500 + Math.floor(Math.random() * 1500);
    this.resources.after(thinking, () => this.add({ type: 'ArtistLetterEvent', slot }));
  }
}
