import { Subject } from 'rxjs';
import type { Argb, DrawingCommandType } from '../records/DrawingCommand';
import type { CanvasSize, DrawingData } from '../records/DrawingData';
import type { Release } from '../state/Disposer';
import { ReplayPen } from './ReplayPen';
import { chooseReplaySpeed } from './replaySpeed';
import type { Stroke } from './Stroke';

/** Supplies the time of a replay. Tests pass their own. */
export interface FrameSource {
  /** Runs the callback before the next frame is painted, with the milliseconds of a steady clock. */
  next(callback: (now: number) => void): Release;
}

const screenFrames: FrameSource = {
  next(callback) {
    const request = requestAnimationFrame(callback);
    return () => cancelAnimationFrame(request);
  },
};

/**
 * Milliseconds. A page in the background gets no frames; without this limit the replay would jump ahead when the page
 * is shown again.
 */
const maxFrame = 250;
/** Few enough commands for one frame on any phone. */
const maxPerFrame = 200;
/** The limit per frame when waits are skipped. Painting all of a very large drawing at once would freeze the phone. */
const maxSkippedPerFrame = 1000;
const fullBoard: CanvasSize = { width: 390, height: 405 };
const leadInTime = 1000;
const repeatPause = 1000;
const strokeEnds = new Set<DrawingCommandType>(['penUp', 'undoStroke', 'trashDrawing']);

export interface ReplayOptions {
  /** Skips the pauses before the first stroke and between strokes. */
  readonly movesOnlyTiming?: boolean;
  /** Uses the faster speeds of events. */
  readonly eventSpeedTable?: boolean;
  /** Replaces every recorded colour. */
  readonly overrideColor?: Argb;
}

export interface PlayOptions {
  /** Commands before this one show at once. */
  readonly startIndex?: number;
  readonly leadInPause?: boolean;
  readonly repeat?: boolean;
}

/**
 * Replays a stored drawing on a board of any size. Views read `strokes` and `currentStroke`, and paint when
 * `strokesChanged` or `currentStrokeChanged` emits.
 */
export class DrawingBoard {
  readonly strokesChanged = new Subject<number>();
  readonly currentStrokeChanged = new Subject<number>();
  readonly speed: number;
  private boardStrokesVersion = 0;
  private currentStrokeVersion = 0;

  private pen: ReplayPen;
  private size: CanvasSize = { width: 1, height: 1 };
  private play: PlayOptions = {};
  private nextIndex = 0;
  private penDownSeen = false;
  private skipWaits = false;
  /** Milliseconds until the next command is due. */
  private wait = 0;
  private running = false;
  private cancelFrame?: Release;
  private lastFrame?: number;
  private finish?: () => void;

  constructor(
    readonly drawing: DrawingData,
    private readonly options: ReplayOptions = {},
    private readonly frames: FrameSource = screenFrames,
  ) {
    this.speed = chooseReplaySpeed(drawing.meta.drawingTime ?? 0, options.eventSpeedTable);
    this.pen = this.newPen();
  }

  get strokes(): readonly Stroke[] {
    return this.pen.strokes;
  }

  get currentStroke(): Stroke {
    return this.pen.currentStroke;
  }

  get targetSize(): CanvasSize {
    return this.size;
  }

  /** Number of commands replayed so far. Pass it as `startIndex` to continue from there. */
  get position(): number {
    return this.nextIndex;
  }

  /** Milliseconds until the whole drawing is shown. */
  get remainingReplayTime(): number {
    if (!this.finish) return 0;
    const { commands } = this.drawing;
    const firstStroke = commands.findIndex(({ type }) => type === 'penDown');
    const later = commands.slice(Math.max(this.nextIndex, firstStroke) + 1);
    return Math.trunc(this.wait + later.reduce((sum, { timeDelta }) => sum + timeDelta, 0) / this.speed);
  }

  /** Starts the replay on an empty board of this size. Resolves when it has ended or was replaced by another one. */
  resetDrawingBoard(width: number, height: number, options: PlayOptions = {}): Promise<void> {
    this.stop();
    this.size = { width, height };
    this.play = options;
    const ended = new Promise<void>((resolve) => {
      this.finish = resolve;
    });
    this.begin();
    this.redrawBoard();
    return ended;
  }

  /** Starts the replay on a board of the size in which the drawing was made. The views scale it. */
  playDrawing(options?: PlayOptions): Promise<void> {
    const { width, height } = this.drawing.meta.canvasSize ?? fullBoard;
    return this.resetDrawingBoard(width, height, options);
  }

  /** Continues a paused replay. */
  redrawBoard(): void {
    if (this.running || !this.finish) return;
    this.running = true;
    this.lastFrame = undefined;
    this.advance(0);
    this.requestFrame();
  }

  pauseDrawingBoard(): void {
    this.running = false;
    this.cancelFrame?.();
  }

  /** Empties the board until the next reset. */
  clearDrawingBoard(): void {
    this.stop();
    this.nextIndex = 0;
    this.pen = this.newPen();
    this.publish(true);
  }

  /** Shows the rest of the drawing in the next frames. */
  skipReplayWaits(): void {
    this.skipWaits = true;
  }

  /** Ends the replay and its streams. */
  close(): void {
    this.stop();
    this.strokesChanged.complete();
    this.currentStrokeChanged.complete();
  }

  private newPen(): ReplayPen {
    const recorded = this.drawing.meta.canvasSize ?? this.size;
    return new ReplayPen(recorded, this.size, this.options.overrideColor);
  }

  /** Every pass needs a new pen: if the last pass ended with the eraser, the next one would begin with it. */
  private begin(): void {
    this.pen = this.newPen();
    this.nextIndex = 0;
    this.penDownSeen = false;
    const leadIn = (this.play.leadInPause ?? true) && !this.options.movesOnlyTiming;
    this.wait = (leadIn ? leadInTime : 0) + this.delayOfNext();
    this.publish(true);
  }

  private stop(): void {
    this.pauseDrawingBoard();
    const { finish } = this;
    this.finish = undefined;
    finish?.();
  }

  private requestFrame(): void {
    if (!this.running) return;
    this.cancelFrame = this.frames.next((now) => {
      const elapsed = Math.min(maxFrame, now - (this.lastFrame ?? now));
      this.lastFrame = now;
      this.advance(elapsed);
      this.requestFrame();
    });
  }

  /** Applies every command that is due by now, so that slow frames don't slow the drawing. */
  private advance(elapsed: number): void {
    const { commands } = this.drawing;
    let time = elapsed;
    let moved = false;
    let strokeEnded = false;
    const lastIndex = this.nextIndex + (this.skipWaits ? maxSkippedPerFrame : maxPerFrame);
    while ((this.skipWaits || this.wait <= time) && this.nextIndex <= lastIndex) {
      if (!this.skipWaits) time -= this.wait;
      const command = commands[this.nextIndex];
      if (!command) {
        if (moved) this.publish(strokeEnded);
        if (this.play.repeat) this.begin();
        else this.stop();
        return;
      }
      this.nextIndex++;
      this.pen.apply(command);
      moved = true;
      strokeEnded ||= strokeEnds.has(command.type);
      this.penDownSeen ||= command.type === 'penDown';
      this.wait = this.delayOfNext();
    }
    this.wait = Math.max(0, this.wait - time);
    if (moved) this.publish(strokeEnded);
  }

  private delayOfNext(): number {
    const command = this.drawing.commands[this.nextIndex];
    if (!command) return this.play.repeat ? repeatPause : 0;
    const timeless = this.options.movesOnlyTiming && command.type !== 'movePen';
    if (!this.penDownSeen || timeless || this.nextIndex < (this.play.startIndex ?? 0)) return 0;
    return command.timeDelta / this.speed;
  }

  private publish(strokesToo: boolean): void {
    if (strokesToo) this.strokesChanged.next(this.boardStrokesVersion++);
    this.currentStrokeChanged.next(this.currentStrokeVersion++);
  }
}
