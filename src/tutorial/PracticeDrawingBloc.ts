import { BehaviorSubject } from 'rxjs';
import { DrawingBoard } from '../drawing/DrawingBoard';
import { type DrawEvent, DrawRound } from '../drawing/DrawRound';
import { publishPicture } from '../drawing/publishPicture';
import { type GameDrawing, newGameDrawing } from '../records/DrawingData';
import { TrackingFtueStep } from '../records/tracking';
import type { Word } from '../records/Word';
import { WordService } from '../registry/contracts/WordService';
import { service } from '../registry/services';
import { logFtueStep } from '../services/analytics/logFtueStep';
import { Bloc } from '../state/Bloc';
import { delayMilliseconds, whenStill } from '../state/waits';

/** The hint that is currently shown. */
export type DrawingTutorialState =
  | 'none'
  | 'pencilSize'
  | 'colorPalette'
  /** Replays the sample. The player taps it to start drawing. */
  | 'board'
  | 'keepGoing'
  /** Asks "Do you need help?" */
  | 'boardHelp'
  /** Replays the sample again. */
  | 'needBoardHelp';

/** The drawing was sent to Pencilo. */
export interface SentToPencilo {
  readonly type: 'sent';
  readonly drawing: GameDrawing;
}

export type PracticeDrawingEvent =
  | DrawEvent
  | { readonly type: 'PracticeStartEvent' }
  /** The player has closed the sample. */
  | { readonly type: 'PracticeDrawingAllowedEvent' }
  | { readonly type: 'PracticeShowBoardHelpEvent' }
  | { readonly type: 'PracticeDismissHelpEvent' };

const sendHintAfter = 8000;
const sendHintTime = 4000;

/** The player's practice drawing. Hints explain the tools one by one; then the player can draw. */
export class PracticeDrawingBloc extends Bloc<PracticeDrawingEvent, DrawingTutorialState> {
  readonly round: DrawRound<GameDrawing, SentToPencilo>;
  readonly sampleBoard: DrawingBoard;
  /** True while a hint points at SEND. */
  readonly sendHint = new BehaviorSubject(false);
  /** What the player has already chosen, before or after it was explained. */
  private readonly chosen = new Set<'pencilSize' | 'colorPalette'>();
  private hasDrawn = false;
  private isDrawingEnabled = false;

  /** `sample` is a drawing of the word, which shows the player how to draw it. */
  constructor(sample: GameDrawing) {
    super('none');
    this.sampleBoard = new DrawingBoard(sample, { movesOnlyTiming: true });
    this.round = new DrawRound(newGameDrawing('', '', '', sample.meta.word), {
      settle: ({ drawing }) => this.settle(drawing),
    });
    this.resources.add(() => this.sampleBoard.close());
    this.resources.add(() => this.round.close());
    this.add({ type: 'PracticeStartEvent' });
  }

  begin(): void {
    logFtueStep(TrackingFtueStep.drawing, this.word);
  }

  get word(): Word {
    return this.sampleBoard.drawing.meta.word;
  }

  private get isSent(): boolean {
    return this.round.state.type !== 'start';
  }

  protected handle(event: PracticeDrawingEvent): Promise<void> | undefined {
    switch (event.type) {
      case 'PracticeStartEvent':
        return this.explainNext(800);
      case 'PracticeDrawingAllowedEvent':
        return this.allowDrawing();
      case 'PracticeShowBoardHelpEvent':
        return this.state === 'boardHelp' ? this.showSampleAgain() : undefined;
      case 'PracticeDismissHelpEvent':
        if (this.state === 'boardHelp') this.emit('none');
        return undefined;
      default:
        return this.draw(event);
    }
  }

  private draw(event: DrawEvent): Promise<void> | undefined {
    const { type } = event;
    const isPen = type === 'PenDownEvent' || type === 'PenMoveEvent' || type === 'PenUpEvent';
    if (this.isSent || (isPen && !this.isDrawingEnabled)) return undefined;
    this.round.add(event);
    if (this.isSent) this.emit('none');
    if (type === 'PenDownEvent') return this.noticeDrawing();
    if (type === 'PenSizeEvent') return this.noticeChoice('pencilSize', 200);
    if (type === 'PenColorEvent') return this.noticeChoice('colorPalette', 500);
    return undefined;
  }

  private noticeChoice(step: 'pencilSize' | 'colorPalette', pause: number): Promise<void> | undefined {
    this.chosen.add(step);
    return this.state === step ? this.explainNext(pause) : undefined;
  }

  /** Goes on with what the player hasn't found alone in the meantime. */
  private async explainNext(pause: number): Promise<void> {
    this.emit('none');
    await delayMilliseconds(pause);
    const next = (['pencilSize', 'colorPalette'] as const).find((step) => !this.chosen.has(step));
    this.change('none', next ?? 'board');
  }

  private async showSampleAgain(): Promise<void> {
    this.emit('none');
    await delayMilliseconds(300);
    this.change('none', 'needBoardHelp');
  }

  /** Does nothing if the state has changed in the meantime. */
  private change(from: DrawingTutorialState, to: DrawingTutorialState): void {
    if (this.state === from) this.emit(to);
  }

  private async allowDrawing(): Promise<void> {
    const isFirst = this.state === 'board';
    if (!isFirst && this.state !== 'needBoardHelp') return;
    this.isDrawingEnabled = true;
    this.sampleBoard.clearDrawingBoard();
    this.emit(isFirst ? 'keepGoing' : 'none');
    if (!isFirst) return;
    await delayMilliseconds(2000);
    this.change('keepGoing', 'none');
    await delayMilliseconds(5000);
    if (!this.hasDrawn) this.change('none', 'boardHelp');
  }

  /** Hides the hint as soon as the player draws. */
  private async noticeDrawing(): Promise<void> {
    this.emit('none');
    if (this.hasDrawn) return;
    this.hasDrawn = true;
    logFtueStep(TrackingFtueStep.drawingStart, this.word);
    await delayMilliseconds(sendHintAfter);
    if (this.closed || this.isSent) return;
    this.sendHint.next(true);
    await delayMilliseconds(sendHintTime);
    this.sendHint.next(false);
  }

  private async settle(drawing: GameDrawing): Promise<SentToPencilo> {
    this.sendHint.next(false);
    logFtueStep(TrackingFtueStep.drawingSend, this.word);
    // Browsers may take seconds to make the picture while something moves.
    void whenStill().then(() => publishPicture(drawing));
    if (!this.closed) void service(WordService).updateWordUsage(this.word, 1);
    return { type: 'sent', drawing };
  }
}
