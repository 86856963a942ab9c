import { DrawingBoard } from '../drawing/DrawingBoard';
import { GuessPlay } from '../guessing/GuessPlay';
import { boosts } from '../records/boosts';
import type { GameDrawing } from '../records/DrawingData';
import { TrackingFtueStep } from '../records/tracking';
import type { Word } from '../records/Word';
import { logFtueStep } from '../services/analytics/logFtueStep';
import { Bloc } from '../state/Bloc';
import type { Release } from '../state/Disposer';
import { delayMilliseconds } from '../ui/delay';

/** What the coach is at. */
export type TutorialGuessState =
  | 'initial'
  | 'none'
  | 'tapLetter'
  | 'useHint'
  /** The word is found and its letters are being praised. */
  | 'done'
  | 'win';

export type PracticeGuessEvent =
  | { readonly type: 'GuessIntroEvent' }
  | { readonly type: 'GuessPoolTileTapEvent'; readonly index: number }
  | { readonly type: 'GuessSlotTapEvent'; readonly slot: number }
  | { readonly type: 'GuessTileMoveEvent'; readonly from: number; readonly to: number }
  | { readonly type: 'GuessHintEvent' }
  | { readonly type: 'GuessIdleEvent' }
  /** The player taps away what the coach says. */
  | { readonly type: 'GuessCoachHeardEvent' };

const idleTime = 3000;
const landingTime = 200;
const praisePerLetter = 400;

/** The player's first guess, of a drawing by Pencilo: the coach sets the first letter and explains the hint. */
export class PracticeGuessBloc extends Bloc<PracticeGuessEvent, TutorialGuessState> {
  readonly replay: DrawingBoard;
  private readonly play: GuessPlay;
  /** The coach is through with the first letter. */
  private isReady = false;
  private isHintExplained = false;
  private stopIdling: Release = () => {};

  constructor(drawing: GameDrawing) {
    super('initial');
    this.replay = new DrawingBoard(drawing);
    this.play = new GuessPlay({ dkey: '', word: this.word.word, pid: '', gid: '', cid: '' });
    this.resources.add(() => this.replay.close());
    this.resources.add(() => this.play.close());
    logFtueStep(TrackingFtueStep.guessStart, this.word);
    this.resources.after(500, () => {
      void this.replay.playDrawing();
      this.add({ type: 'GuessIntroEvent' });
    });
  }

  get stage() {
    return this.play.stage;
  }

  private get word(): Word {
    return this.replay.drawing.meta.word;
  }

  private get isOver(): boolean {
    return this.state === 'done' || this.state === 'win';
  }

  protected handle(event: PracticeGuessEvent): Promise<void> | undefined {
    switch (event.type) {
      case 'GuessIntroEvent':
        return this.introduce();
      case 'GuessPoolTileTapEvent':
        if (!this.isReady) return undefined;
        // Whoever plays needs no more words.
        this.coach('none');
        this.restartIdleTimer();
        return this.make((play) => play.placeLetter(event.index));
      case 'GuessTileMoveEvent':
        return this.isReady ? this.make((play) => play.swapTiles(event.from, event.to)) : undefined;
      case 'GuessSlotTapEvent':
        this.play.recallLetter(event.slot);
        return undefined;
      case 'GuessHintEvent':
        return this.isReady && !this.play.isSolved ? this.takeHint() : undefined;
      case 'GuessIdleEvent':
        return this.explainHint();
      case 'GuessCoachHeardEvent':
        this.coach('none');
        return undefined;
    }
  }

  private async introduce(): Promise<void> {
    await delayMilliseconds(500);
    this.coach('tapLetter');
    await delayMilliseconds(2000);
    if (this.closed) return;
    this.play.revealAt(0);
    this.isReady = true;
    await delayMilliseconds(4000);
    if (this.state === 'tapLetter') this.coach('none');
    this.restartIdleTimer();
  }

  private takeHint(): Promise<void> | undefined {
    logFtueStep(boosts.hint.tracking.firstUse, this.word);
    this.coach('none');
    this.restartIdleTimer();
    return this.make((play) => play.applyBoost('hint', () => true));
  }

  private make(move: (play: GuessPlay) => boolean): Promise<void> | undefined {
    return move(this.play) ? this.checkAnswer() : undefined;
  }

  private async explainHint(): Promise<void> {
    if (this.isHintExplained || this.play.isSolved) return;
    this.isHintExplained = true;
    this.coach('useHint');
    await delayMilliseconds(5000);
    if (this.state === 'useHint') this.coach('none');
  }

  /** Nothing is explained any more once the word is found. */
  private coach(step: TutorialGuessState): void {
    if (!this.isOver) this.emit(step);
  }

  private restartIdleTimer(): void {
    this.stopIdling();
    if (this.isHintExplained || this.closed) return;
    this.stopIdling = this.resources.after(idleTime, () => this.add({ type: 'GuessIdleEvent' }));
  }

  private async checkAnswer(): Promise<void> {
    await delayMilliseconds(landingTime);
    if (this.closed || this.isOver || !this.play.isSolved) return;
    this.emit('done');
    this.replay.skipReplayWaits();
    logFtueStep(TrackingFtueStep.guessComplete, this.word);
    await delayMilliseconds(praisePerLetter * this.word.word.length);
    this.emit('win');
  }
}
