import type { GameModel } from '../../data/games/GameModel';
import { drawingToGuess } from '../../data/games/turnRules';
import { DrawingBoard } from '../../drawing/DrawingBoard';
import { payForPowerUp } from '../../guessing/board/payForPowerUp';
import type { PowerUp } from '../../guessing/board/powerUps';
import { GuessPlay } from '../../guessing/GuessPlay';
import type { GameDrawing } from '../../records/DrawingData';
import { TrackingEvent } from '../../records/tracking';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { GamesService } from '../../registry/contracts/GamesService';
import { PlayerService } from '../../registry/contracts/PlayerService';
import { service } from '../../registry/services';
import { gameProperties } from '../../services/games/gameNavigation';
import { Bloc } from '../../state/Bloc';
import { delayMilliseconds } from '../../ui/delay';
import { type FailedOutcome, MoveSender } from '../MoveSender';
import { openNextTurn } from '../openNextTurn';
import { wordProperties } from '../words/wordProperties';
import { GuessCoach } from './GuessCoach';
import { type GuessReward, settleGuess } from './settleGuess';

export type GuessScreenState =
  | { readonly type: 'start' }
  /** A bullseye is paid for and waits for its slot. */
  | { readonly type: 'useBullseye' }
  /** The turn is over and its letters are being praised. */
  | { readonly type: 'solved' }
  | { readonly type: 'saving' }
  | { readonly type: 'saveFailed'; readonly outcome: FailedOutcome }
  | { readonly type: 'win'; readonly reward: GuessReward; readonly streak: StreakChange }
  | { readonly type: 'giveUp'; readonly lostStreak: number }
  /** The next turn takes a while to load. */
  | { readonly type: 'loading' };

export interface StreakChange {
  readonly before: number;
  readonly after: number;
}

export type GuessEvent =
  | { readonly type: 'GuessPlaceLetterEvent'; readonly index: number }
  | { readonly type: 'GuessRecallLetterEvent'; readonly slot: number }
  | { readonly type: 'GuessSwapTilesEvent'; readonly from: number; readonly to: number }
  | { readonly type: 'GuessRecallAllEvent' }
  | { readonly type: 'GuessShuffleEvent' }
  | { readonly type: 'GuessHintEvent' }
  | { readonly type: 'GuessBullseyeEvent' }
  | { readonly type: 'GuessBullseyeSlotEvent'; readonly slot: number }
  | { readonly type: 'GuessBombEvent' }
  | { readonly type: 'GuessFastForwardEvent' }
  | { readonly type: 'GuessPauseEvent' }
  | { readonly type: 'GuessResumeEvent' }
  | { readonly type: 'GuessNudgeOffEvent' }
  | { readonly type: 'GuessGiveUpEvent' }
  /** Tries again to store the turn. */
  | { readonly type: 'GuessSaveEvent' }
  | { readonly type: 'GuessContinueEvent' };

/** The last letter has landed after this time. */
const landingTime = 200;
const praisePerLetter = 400;
/** A quicker answer needs no words. */
const quietSave = 300;

/** One guess of an opponent's drawing, from the empty answer to its result. */
export class GuessBloc extends Bloc<GuessEvent, GuessScreenState> {
  readonly replay: DrawingBoard;
  readonly coach: GuessCoach;
  /** A hint can be earned once, by watching an ad. */
  isHintOffered = true;
  private readonly play: GuessPlay;
  private readonly sender: MoveSender;
  /** Ends when every letter has been praised. */
  private praise = Promise.resolve();
  private isSaving = false;
  private isLeaving = false;

  constructor(
    readonly game: GameModel,
    readonly drawing: GameDrawing,
  ) {
    super({ type: 'start' });
    const { playerId } = service(PlayerService);
    this.replay = new DrawingBoard(drawing);
    this.play = new GuessPlay({
      dkey: drawingToGuess(game.game, playerId) ?? '',
      word: drawing.meta.word.word.toUpperCase(),
      pid: playerId,
      gid: game.id,
      cid: game.game?.canvasData[game.opponentId]?.id ?? '',
    });
    this.owned.add(() => this.replay.close());
    this.owned.add(() => this.play.close());
    this.sender = new MoveSender({
      send: () => service(GamesService).saveGuessTurn(game, this.record),
      onStored: () => void this.finish().catch(reportError),
      onFailed: (outcome) => {
        this.isSaving = false;
        this.emit({ type: 'saveFailed', outcome });
      },
    });
    this.coach = new GuessCoach(() => this.showFirstLetter());
    this.owned.add(() => this.coach.close());
    void this.replay.playDrawing();
    this.play.recorder.recordMove({ type: 'start' });
    this.log(TrackingEvent.guessStart);
  }

  get stage() {
    return this.play.stage;
  }

  private get record() {
    return this.play.recorder.record;
  }

  /** Solving and giving up end the turn for good: no move, boost or second end comes after them. */
  private get isOver(): boolean {
    return this.record.result !== undefined;
  }

  get canGiveUp(): boolean {
    return !this.isOver && !this.play.isSolved;
  }

  protected handle(event: GuessEvent): void | Promise<void> {
    this.coach.add(event);
    if (event.type === 'GuessSaveEvent') return this.save();
    if (event.type === 'GuessContinueEvent') return this.goOn();
    if (!this.isOver) return this.guess(event);
  }

  private guess(event: GuessEvent): void | Promise<void> {
    const { play, replay } = this;
    switch (event.type) {
      case 'GuessPlaceLetterEvent':
        return this.moved(play.placeLetter(event.index));
      case 'GuessRecallLetterEvent':
        return this.moved(play.recallLetter(event.slot));
      case 'GuessSwapTilesEvent':
        return this.moved(play.swapTiles(event.from, event.to));
      case 'GuessRecallAllEvent':
        return this.moved(play.recallAll());
      case 'GuessShuffleEvent':
        return this.moved(play.shuffle());
      case 'GuessHintEvent':
        return this.boost('hint', (pay) => play.useHint(pay));
      case 'GuessBombEvent':
        return this.boost('bomb', (pay) => play.useBomb(pay));
      case 'GuessBullseyeEvent':
        return this.boost('bullseye', (pay) => {
          const isPaid = pay();
          if (isPaid) this.emit({ type: 'useBullseye' });
          return isPaid;
        });
      case 'GuessBullseyeSlotEvent':
        if (this.state.type !== 'useBullseye' || !play.revealAt(event.slot)) return;
        this.emit({ type: 'start' });
        return this.moved(true);
      case 'GuessFastForwardEvent':
        play.recorder.creditSkippedReplay(replay.remainingReplayTime);
        return replay.skipReplayWaits();
      case 'GuessPauseEvent':
        return replay.pauseDrawingBoard();
      case 'GuessResumeEvent':
        return replay.redrawBoard();
      case 'GuessGiveUpEvent':
        return this.endTurn(false);
    }
  }

  private showFirstLetter(): void {
    if (!this.isOver) void this.moved(this.play.revealAt(0));
  }

  private moved(hasMoved: boolean): void | Promise<void> {
    if (hasMoved && this.play.isSolved) return this.endTurn(true);
  }

  private boost(kind: PowerUp, use: (pay: () => boolean) => boolean): void | Promise<void> {
    if (this.state.type !== 'start' || this.play.isSolved) return;
    if (!use(() => payForPowerUp(kind))) return;
    this.log(TrackingEvent.powerupUsed, { powerup_type: kind, quantity: 1 });
    return this.moved(true);
  }

  private async endTurn(guessed: boolean): Promise<void> {
    const { recorder } = this.play;
    recorder.recordMove({ type: guessed ? 'success' : 'giveUp' });
    recorder.setGuessResult(guessed, this.game.game?.streak ?? 0);
    if (guessed) {
      await delayMilliseconds(landingTime);
      this.emit({ type: 'solved' });
      this.replay.skipReplayWaits();
      this.praise = delayMilliseconds(praisePerLetter * this.record.word.length);
    }
    return this.save();
  }

  private async save(): Promise<void> {
    this.isSaving = true;
    void this.sender.send();
    await Promise.all([this.praise, delayMilliseconds(quietSave)]);
    if (this.isSaving) this.emit({ type: 'saving' });
  }

  private async finish(): Promise<void> {
    this.isSaving = false;
    const { record, game } = this;
    if (service(PlayerService).playerId !== record.pid) return;
    const reward = await settleGuess(game, this.drawing.meta.word, record);
    const before = record.result?.previousStreak ?? 0;
    await this.praise;
    if (!reward) return this.emit({ type: 'giveUp', lostStreak: before });
    this.emit({ type: 'win', reward, streak: { before, after: game.game?.streak ?? before + 1 } });
  }

  private goOn(): void | Promise<void> {
    if (this.isLeaving) return;
    this.isLeaving = true;
    return openNextTurn(
      this.game,
      () => !this.closed,
      () => this.emit({ type: 'loading' }),
    );
  }

  private log(event: TrackingEvent, more = {}): void {
    service(AppAnalytics).logEvent(event, {
      ...gameProperties(this.game),
      ...more,
      ...wordProperties(this.drawing.meta.word),
    });
  }
}
