import type { DrawingData } from '../records/DrawingData';
import { Round } from '../rounds/Round';
import type { RoundDelegate, RoundResult } from '../rounds/RoundDelegate';
import { CommandRecorder } from './CommandRecorder';
import { DrawingController } from './DrawingController';
import { applyDrawingEvent, type DrawingEvent } from './drawingEvents';

/** Where a drawing is made. See `Place` for how a new one plugs in. */
export type DrawRoundDelegate<
  Drawing extends DrawingData,
  Result extends RoundResult = RoundResult,
> = RoundDelegate<Drawn<Drawing>, Result>;

/** A finished drawing and how it was made. */
export interface Drawn<Drawing extends DrawingData = DrawingData> {
  readonly drawing: Drawing;
  readonly usedColors: readonly number[];
  readonly suggestedColors: ReadonlySet<number>;
  readonly inspirationUsed: boolean;
}

export type DrawRoundState =
  | { readonly type: 'start' }
  /** The player learns that some colours suit the word. */
  | { readonly type: 'showInkConsumableFtue' };

export type DrawEvent =
  | DrawingEvent
  | { readonly type: 'SendDrawingEvent' }
  /** After a failed send the player returns to the board. */
  | { readonly type: 'KeepDrawingEvent' };

/** What a screen needs of a round, whatever the place makes of its end. */
export type DrawRoundView = Pick<DrawRound, 'controller' | 'suggestedColors' | 'state' | 'changes' | 'add'>;

interface DrawRoundOptions {
  readonly suggestedColors?: ReadonlySet<number>;
  /** Milliseconds until the player learns of them. */
  readonly introduceColorsAfter?: number;
}

const tryIntroductionAgain = 2000;

/** One drawing, from the white board until it is handed over. */
export class DrawRound<
  Drawing extends DrawingData = DrawingData,
  Result extends RoundResult = RoundResult,
> extends Round<DrawEvent, DrawRoundState, Drawn<Drawing>, Result> {
  readonly controller: DrawingController<Drawing>;
  readonly suggestedColors: ReadonlySet<number>;

  /** `drawing` is still empty: it says what is drawn, and for whom. */
  constructor(
    drawing: Drawing,
    delegate: DrawRoundDelegate<Drawing, Result>,
    { suggestedColors = new Set(), introduceColorsAfter }: DrawRoundOptions = {},
  ) {
    super(delegate, { type: 'start' });
    this.controller = new DrawingController(new CommandRecorder(drawing), {
      tracingRecorder: new CommandRecorder(drawing),
    });
    this.resources.add(() => this.controller.disposeDrawingController());
    this.suggestedColors = suggestedColors;
    if (introduceColorsAfter !== undefined) this.introduceColors(introduceColorsAfter);
  }

  protected take(event: DrawEvent): void | Promise<void> {
    switch (event.type) {
      case 'SendDrawingEvent':
        return this.send();
      case 'KeepDrawingEvent':
        if (this.state.type !== 'saveFailed') return;
        this.takeBack();
        return this.emit({ type: 'start' });
      default:
        if (!this.isStored) applyDrawingEvent(this.controller, event);
    }
  }

  /** Not into the middle of a stroke. */
  private introduceColors(after: number): void {
    this.resources.after(after, () => {
      if (this.state.type !== 'start') return;
      if (this.controller.activeLayer.isDrawing) this.introduceColors(tryIntroductionAgain);
      else this.emit({ type: 'showInkConsumableFtue' });
    });
  }

  private send(): Promise<void> | undefined {
    const { controller, suggestedColors } = this;
    if (!controller.hasDrawingStrokes || this.isStored || this.state.type === 'saving') return undefined;
    // First, for it takes over what is still being traced.
    const drawing = controller.finishDrawing();
    const drawn = {
      drawing,
      usedColors: [...controller.mainLayer.colorUseCounts]
        .filter(([, count]) => count >= 1)
        .map(([color]) => color),
      suggestedColors,
      inspirationUsed: controller.inspirationApplied,
    };
    this.emit({ type: 'saving' });
    return this.end(drawn);
  }
}
