import { skip } from 'rxjs';
import type { DrawingData } from '../records/DrawingData';
import { Round } from '../rounds/Round';
import type { RoundDelegate, RoundResult } from '../rounds/RoundDelegate';
import type { DrawingDraft } from '../services/turns/unsentDrawing';
import { whenStill } from '../state/waits';
import { CommandRecorder } from './CommandRecorder';
import { DrawingController } from './DrawingController';
import { applyDrawingEvent, type DrawingEvent } from './drawingEvents';

/** What a drawing is made for. See `RoundDelegate` for how to add another one. */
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
  | { readonly type: 'KeepDrawingEvent' }
  /** The player leaves and gives up what is on the board. */
  | { readonly type: 'QuitDrawingEvent' };

/** What a screen needs of a round, whatever the place makes of its end. */
export type DrawRoundView = Pick<
  DrawRound,
  'controller' | 'suggestedColors' | 'draft' | 'isOpen' | 'keepDraft' | 'state' | 'changes' | 'add'
>;

interface DrawRoundOptions {
  readonly suggestedColors?: ReadonlySet<number>;
  /** Milliseconds until the player learns of them. */
  readonly introduceColorsAfter?: number;
  /** Where the drawing outlives the game being closed. */
  readonly draft?: DrawingDraft;
}

const openStates: ReadonlySet<string> = new Set<DrawRoundState['type']>(['start', 'showInkConsumableFtue']);
/** They change nothing that a line in progress doesn't change at once again. */
const strokeEvents: ReadonlySet<string> = new Set<DrawEvent['type']>(['PenDownEvent', 'PenMoveEvent']);

const tryIntroductionAgain = 2000;
/** Milliseconds. Saving a large drawing would make a long line stutter; a page that is closed saves it anyway. */
const maxDraftDelay = 30_000;

const newController = <Drawing extends DrawingData>(drawing: Drawing) =>
  new DrawingController(new CommandRecorder(drawing), { tracingRecorder: new CommandRecorder(drawing) });

/**
 * Restores the drawing that was saved before a restart. An unreadable draft is deleted: otherwise the page would fail
 * each time that this game is opened.
 */
function begunController<Drawing extends DrawingData>(drawing: Drawing, draft: DrawingDraft | undefined) {
  const begun = draft?.read();
  if (!begun) return undefined;
  // The same id, so that the drawing replaces itself where it has been stored already.
  const controller = newController({ ...drawing, id: begun.drawingId });
  try {
    controller.restore(begun);
    return controller;
  } catch (error) {
    console.error('An unsent drawing cannot be restored', error);
    draft?.forget();
    return undefined;
  }
}

/** One drawing, from the white board until it is handed over. */
export class DrawRound<
  Drawing extends DrawingData = DrawingData,
  Result extends RoundResult = RoundResult,
> extends Round<DrawEvent, DrawRoundState, Drawn<Drawing>, Result> {
  readonly controller: DrawingController<Drawing>;
  readonly suggestedColors: ReadonlySet<number>;
  readonly draft: DrawingDraft | undefined;
  private isKeeping = false;
  private hasQuit = false;

  /** `drawing` is still empty: it says what is drawn, and for whom. */
  constructor(
    drawing: Drawing,
    delegate: DrawRoundDelegate<Drawing, Result>,
    { suggestedColors = new Set(), introduceColorsAfter, draft }: DrawRoundOptions = {},
  ) {
    super(delegate, { type: 'start' });
    this.controller = begunController(drawing, draft) ?? newController(drawing);
    this.resources.add(() => this.controller.disposeDrawingController());
    this.suggestedColors = suggestedColors;
    this.draft = draft;
    this.resources.add(this.controller.mode.pipe(skip(1)).subscribe(() => this.keepDraftSoon()));
    if (introduceColorsAfter !== undefined) this.introduceColors(introduceColorsAfter);
  }

  /** The drawing has not been handed over, and can still be changed. */
  get isOpen(): boolean {
    return !this.hasQuit && openStates.has(this.state.type);
  }

  /** Returns false when what is on the board would be lost with the page. */
  keepDraft(): boolean {
    const { draft, controller } = this;
    if (!draft || !this.isOpen || !controller.isBegun) return true;
    return draft.keep(controller.save());
  }

  protected take(event: DrawEvent): void | Promise<void> {
    switch (event.type) {
      case 'SendDrawingEvent':
        return this.send();
      case 'KeepDrawingEvent':
        if (this.state.type !== 'saveFailed') return;
        this.takeBack();
        this.emit({ type: 'start' });
        return void this.keepDraft();
      case 'QuitDrawingEvent':
        // Else a drawing that could not be sent would still be sent later.
        if (this.state.type === 'saveFailed') this.takeBack();
        this.hasQuit = true;
        return this.draft?.forget();
      default:
        if (this.isStored) return;
        applyDrawingEvent(this.controller, event);
        if (!strokeEvents.has(event.type)) this.keepDraftSoon();
    }
  }

  /** Not while the next line is being drawn. */
  private keepDraftSoon(): void {
    if (!this.draft || this.isKeeping) return;
    this.isKeeping = true;
    void whenStill(maxDraftDelay).then(() => {
      this.isKeeping = false;
      this.keepDraft();
    });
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
    // First, since it adds what is still being traced to the drawing.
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
    const ended = this.end(drawn);
    // From here on the delegate's `backup` keeps the drawing. With both it could be sent twice.
    this.draft?.forget();
    return ended;
  }
}
