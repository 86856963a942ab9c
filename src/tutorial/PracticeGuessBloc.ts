import { isBoardFilledWrong } from '../guessing/board/TileBoard';
import { type GuessEvent, GuessRound, type GuessRoundDelegate } from '../guessing/GuessRound';
import { boosts } from '../records/boosts';
import type { GameDrawing } from '../records/DrawingData';
import { TrackingFtueStep } from '../records/tracking';
import { logFtueStep } from '../services/analytics/logFtueStep';
import { Bloc } from '../state/Bloc';
import type { Release } from '../state/Disposer';
import { delayMilliseconds } from '../state/waits';

/** The hint that is currently shown. */
export type TutorialGuessState =
  | 'none'
  | 'tapLetter'
  | 'useHint'
  /** Points out the first wrong letter until the player takes one back. */
  | 'mistake';

export type PracticeGuessEvent =
  GuessEvent | { readonly type: 'PracticeIntroEvent' } | { readonly type: 'PracticeIdleEvent' };

interface Win {
  readonly type: 'win';
}

const idleTime = 3000;
/** Milliseconds in which the row turns red and shakes, before the hint shows. */
const mistakeDelay = 400;

/** The player's practice guess of a drawing by Pencilo. Places the first letter and explains the hint boost. */
export class PracticeGuessBloc
  extends Bloc<PracticeGuessEvent, TutorialGuessState>
  implements GuessRoundDelegate<Win>
{
  readonly round: GuessRound<Win>;
  readonly replayOptions = { movesOnlyTiming: true };
  /** True once the first letter has been placed for the player. Earlier taps are ignored. */
  private isReady = false;
  private isHintExplained = false;
  private stopIdling: Release = () => {};

  constructor(drawing: GameDrawing) {
    super('none');
    const { word } = drawing.meta;
    this.round = new GuessRound(drawing, this);
    this.resources.add(() => this.round.close());
    this.resources.add(
      this.round.changes.subscribe(({ type }) => {
        if (type !== 'solved') return;
        this.emit('none');
        logFtueStep(TrackingFtueStep.guessComplete, word);
      }),
    );
    const { stage } = this.round;
    this.resources.add(stage.watchBoard(() => void this.pointOutMistake(mistakeDelay)));
    this.resources.after(500, () => {
      this.round.start();
      this.add({ type: 'PracticeIntroEvent' });
    });
  }

  begin(): void {
    logFtueStep(TrackingFtueStep.guessStart, this.round.drawing.meta.word);
  }

  /** Boosts are free in the practice game. */
  pay(): boolean {
    logFtueStep(boosts.hint.tracking.firstUse, this.round.drawing.meta.word);
    return true;
  }

  settle(): Win {
    return { type: 'win' };
  }

  protected handle(event: PracticeGuessEvent): void | Promise<void> {
    switch (event.type) {
      case 'PracticeIntroEvent':
        return this.introduce();
      case 'PracticeIdleEvent':
        return this.explainHint();
      default:
        if (this.isReady) return this.play(event);
    }
  }

  /** Hides the hint as soon as the player acts. */
  private play(event: GuessEvent): void {
    const { board } = this.round.stage;
    this.emit('none');
    if (event.type === 'GuessPlaceLetterEvent' || event.type === 'GuessBoostEvent') this.restartIdleTimer();
    this.round.add(event);
    // The board didn't change, because the row is full.
    if (board === this.round.stage.board) void this.pointOutMistake(0);
  }

  private async pointOutMistake(delay: number): Promise<void> {
    const { stage } = this.round;
    const { board } = stage;
    if (this.state === 'mistake') this.emit('none');
    if (!isBoardFilledWrong(board)) return;
    await stage.landed();
    await delayMilliseconds(delay);
    if (stage.board === board) this.emit('mistake');
  }

  private async introduce(): Promise<void> {
    await delayMilliseconds(500);
    this.emit('tapLetter');
    await delayMilliseconds(2000);
    if (this.closed) return;
    this.round.giveLetter(0);
    this.isReady = true;
    await delayMilliseconds(4000);
    if (this.state === 'tapLetter') this.emit('none');
    this.restartIdleTimer();
  }

  private async explainHint(): Promise<void> {
    if (this.isHintExplained || !this.round.canGiveUp || this.state === 'mistake') return;
    this.isHintExplained = true;
    this.emit('useHint');
    await delayMilliseconds(5000);
    if (this.state === 'useHint') this.emit('none');
  }

  private restartIdleTimer(): void {
    this.stopIdling();
    if (this.isHintExplained || this.closed) return;
    this.stopIdling = this.resources.after(idleTime, () => this.add({ type: 'PracticeIdleEvent' }));
  }
}
