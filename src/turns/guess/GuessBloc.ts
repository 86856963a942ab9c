import type { GameModel } from '../../data/games/GameModel';
import type { TurnOutcome } from '../../data/games/TurnOutcome';
import { drawingToGuess } from '../../data/games/turnRules';
import { DrawingBoard } from '../../drawing/DrawingBoard';
import { boostEffects } from '../../guessing/board/boostEffects';
import { payForBoost } from '../../guessing/board/payForBoost';
import { GuessPlay } from '../../guessing/GuessPlay';
import { type Boost, boosts } from '../../records/boosts';
import type { GameDrawing } from '../../records/DrawingData';
import { TrackingEvent, TrackingFtueStep } from '../../records/tracking';
import { AppAnalytics, type EventProperties } from '../../registry/contracts/AppAnalytics';
import { GamesService } from '../../registry/contracts/GamesService';
import { service } from '../../registry/services';
import { gameProperties } from '../../services/games/gameNavigation';
import { delayMilliseconds } from '../../ui/delay';
import { nextFrame } from '../../ui/motion/nextFrame';
import type { KeptMove } from '../keptMoves';
import { TurnBloc, type TurnEndState } from '../TurnBloc';
import { wordProperties } from '../words/wordProperties';
import { GuessCoach } from './GuessCoach';
import { type GuessReward, settleGuess } from './settleGuess';

export type GuessScreenState =
  | { readonly type: 'start' }
  /** A boost is paid for and waits for its slot. */
  | { readonly type: 'chooseSlot'; readonly boost: Boost }
  /** The turn is over and its letters are being praised. */
  | { readonly type: 'solved' }
  | { readonly type: 'win'; readonly reward: GuessReward; readonly streak: StreakChange }
  | { readonly type: 'giveUp'; readonly lostStreak: number }
  | TurnEndState;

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
  | { readonly type: 'GuessBoostEvent'; readonly boost: Boost }
  | { readonly type: 'GuessBoostSlotEvent'; readonly slot: number }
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

/** One guess of an opponent's drawing, from the empty answer to its result. */
export class GuessBloc extends TurnBloc<GuessEvent, GuessScreenState> {
  readonly replay: DrawingBoard;
  readonly coach: GuessCoach;
  /** A hint can be earned once, by watching an ad. */
  isHintOffered = true;
  private readonly play: GuessPlay;

  constructor(
    game: GameModel,
    readonly drawing: GameDrawing,
  ) {
    super(game, { type: 'start' });
    const { playerId } = game;
    this.replay = new DrawingBoard(drawing);
    this.play = new GuessPlay({
      dkey: drawingToGuess(game.game, playerId) ?? '',
      word: drawing.meta.word.word.toUpperCase(),
      pid: playerId,
      gid: game.id,
      cid: game.game?.canvasData[game.opponentId]?.id ?? '',
    });
    this.resources.add(() => this.replay.close());
    this.resources.add(() => this.play.close());
    this.coach = new GuessCoach(() => this.showFirstLetter());
    this.resources.add(() => this.coach.close());
    void this.replay.playDrawing();
    this.play.recorder.recordMove({ type: 'start' });
    this.log(TrackingEvent.guessStart, wordProperties(drawing.meta.word));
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
      case 'GuessBoostEvent':
        return this.boost(event.boost);
      case 'GuessBoostSlotEvent':
        return this.boostSlot(event.slot);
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

  private boost(boost: Boost): void | Promise<void> {
    if (this.state.type !== 'start' || this.play.isSolved) return;
    const pay = () => payForBoost(boost);
    const { asksForSlot } = boostEffects[boost];
    if (!(asksForSlot ? pay() : this.play.applyBoost(boost, pay))) return;
    if (asksForSlot) this.emit({ type: 'chooseSlot', boost });
    this.coach.reportStep(boosts[boost].tracking.firstUse);
    const { reward: _, ...word } = wordProperties(this.drawing.meta.word);
    this.log(TrackingEvent.powerupUsed, { powerup_type: boost, quantity: 1, ...word });
    return this.moved(true);
  }

  private boostSlot(slot: number): void | Promise<void> {
    const { state, play } = this;
    if (state.type !== 'chooseSlot' || !play.applyBoost(state.boost, () => true, slot)) return;
    this.emit({ type: 'start' });
    return this.moved(true);
  }

  private async endTurn(guessed: boolean): Promise<void> {
    const { recorder } = this.play;
    recorder.recordMove({ type: guessed ? 'success' : 'giveUp' });
    recorder.setGuessResult(guessed, this.game.game?.streak ?? 0);
    if (guessed) {
      this.coach.reportStep(TrackingFtueStep.guessComplete);
      await delayMilliseconds(landingTime);
      this.emit({ type: 'solved' });
      this.replay.skipReplayWaits();
      this.praise = delayMilliseconds(praisePerLetter * this.record.word.length);
    }
    return this.save();
  }

  protected store(): Promise<TurnOutcome> {
    return service(GamesService).saveGuessTurn(this.game, this.record);
  }

  protected move(): KeptMove {
    const { colors: _, ...word } = this.drawing.meta.word;
    return { type: 'guess', gameId: this.game.id, word, record: this.record };
  }

  protected async settle(): Promise<void> {
    const { record, game } = this;
    const reward = await settleGuess(game, this.drawing.meta.word, record);
    const before = record.result?.previousStreak ?? 0;
    await this.praise;
    await nextFrame();
    if (!reward) return this.emit({ type: 'giveUp', lostStreak: before });
    this.emit({ type: 'win', reward, streak: { before, after: game.game?.streak ?? before + 1 } });
  }

  private log(event: TrackingEvent, about: EventProperties): void {
    service(AppAnalytics).logEvent(event, { ...gameProperties(this.game), ...about });
  }
}
