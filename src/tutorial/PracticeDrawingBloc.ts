import { BehaviorSubject } from 'rxjs';
import { CommandRecorder } from '../drawing/CommandRecorder';
import { DrawingBoard } from '../drawing/DrawingBoard';
import { DrawingController } from '../drawing/DrawingController';
import { applyDrawingEvent, type DrawingEvent } from '../drawing/drawingEvents';
import { type GameDrawing, newGameDrawing } from '../records/DrawingData';
import { TrackingFtueStep } from '../records/tracking';
import type { Word } from '../records/Word';
import { WordService } from '../registry/contracts/WordService';
import { service } from '../registry/services';
import { logFtueStep } from '../services/analytics/logFtueStep';
import { Bloc } from '../state/Bloc';
import { publishPicture } from '../turns/draw/sendDrawing';
import { delayMilliseconds } from '../ui/delay';
import { nextFrame } from '../ui/motion/nextFrame';

/** What the coach is at. */
export type DrawingTutorialState =
  | 'none'
  | 'pencilSize'
  | 'colorPalette'
  /** The sample draws itself, and a tap on it begins. */
  | 'board'
  | 'keepGoing'
  /** "Do you need help?" */
  | 'boardHelp'
  /** The sample once more. */
  | 'needBoardHelp'
  | 'sendDrawing'
  | 'done';

export type PracticeDrawingEvent =
  | DrawingEvent
  | { readonly type: 'PracticeStartEvent' }
  /** The sample was tapped away. */
  | { readonly type: 'PracticeDrawingAllowedEvent' }
  | { readonly type: 'PracticeShowBoardHelpEvent' }
  | { readonly type: 'PracticeDismissHelpEvent' }
  | { readonly type: 'PracticeSendEvent' };

const sendHintAfter = 8000;
const sendHintTime = 4000;

/** The player's first drawing: the coach shows the tools one by one, and then the pen is free. */
export class PracticeDrawingBloc extends Bloc<PracticeDrawingEvent, DrawingTutorialState> {
  readonly controller: DrawingController<GameDrawing>;
  readonly sampleBoard: DrawingBoard;
  /** True while the way to SEND is pointed out. */
  readonly sendHint = new BehaviorSubject(false);
  private hasDrawn = false;
  private isDrawingEnabled = false;
  private sent?: GameDrawing;

  /** `sample` shows how its word can be drawn. */
  constructor(sample: GameDrawing) {
    super('none');
    this.sampleBoard = new DrawingBoard(sample);
    this.controller = new DrawingController(
      new CommandRecorder(newGameDrawing('', '', '', sample.meta.word)),
    );
    this.resources.add(() => this.sampleBoard.close());
    this.resources.add(() => this.controller.disposeDrawingController());
    logFtueStep(TrackingFtueStep.drawing, this.word);
    this.add({ type: 'PracticeStartEvent' });
  }

  get word(): Word {
    return this.sampleBoard.drawing.meta.word;
  }

  /** What was sent to Pencilo. */
  get sentDrawing(): GameDrawing | undefined {
    return this.sent;
  }

  protected handle(event: PracticeDrawingEvent): Promise<void> | undefined {
    switch (event.type) {
      case 'PracticeStartEvent':
        return this.coach('pencilSize', 800);
      case 'PracticeDrawingAllowedEvent':
        return this.allowDrawing();
      case 'PracticeShowBoardHelpEvent':
        return this.state === 'boardHelp' ? this.coach('needBoardHelp', 300) : undefined;
      case 'PracticeDismissHelpEvent':
        if (this.state === 'boardHelp') this.emit('none');
        return undefined;
      case 'PracticeSendEvent':
        return this.send();
      default:
        return this.draw(event);
    }
  }

  private draw(event: DrawingEvent): Promise<void> | undefined {
    const { type } = event;
    const isPen = type === 'PenDownEvent' || type === 'PenMoveEvent' || type === 'PenUpEvent';
    if (this.sent || (isPen && !this.isDrawingEnabled)) return undefined;
    applyDrawingEvent(this.controller, event);
    if (type === 'PenDownEvent') return this.noticeDrawing();
    if (type === 'PenSizeEvent' && this.state === 'pencilSize') return this.coach('colorPalette', 200);
    if (type === 'PenColorEvent' && this.state === 'colorPalette') return this.coach('board', 500);
    return undefined;
  }

  /** After a breath without a coach the next step begins. */
  private async coach(step: DrawingTutorialState, pause: number): Promise<void> {
    this.emit('none');
    await delayMilliseconds(pause);
    this.change('none', step);
  }

  /** The state may have become another one meanwhile; then that one stays. */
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

  /** Who draws needs no more words. */
  private async noticeDrawing(): Promise<void> {
    this.emit('none');
    if (this.hasDrawn) return;
    this.hasDrawn = true;
    logFtueStep(TrackingFtueStep.drawingStart, this.word);
    await delayMilliseconds(sendHintAfter);
    if (this.closed || this.sent) return;
    this.sendHint.next(true);
    await delayMilliseconds(sendHintTime);
    this.sendHint.next(false);
  }

  private async send(): Promise<void> {
    if (!this.controller.hasDrawingStrokes || this.sent) return;
    this.sent = this.controller.finishDrawing();
    this.sendHint.next(false);
    this.emit('sendDrawing');
    logFtueStep(TrackingFtueStep.drawingSend, this.word);
    await publishPicture(this.sent);
    await nextFrame();
    if (this.closed) return;
    void service(WordService).updateWordUsage(this.word, 1);
    this.emit('done');
  }
}
