import { skip } from 'rxjs';
import type { DrawingData } from '../records/DrawingData';
import { Round } from '../rounds/Round';
import type { RoundDelegate, RoundResult } from '../rounds/RoundDelegate';
import type { DrawingDraft } from '../services/turns/unsentDrawing';
import { whenStill } from '../state/waits';
import { CommandRecorder } from './CommandRecorder';
import { DrawingController } from './DrawingController';
import { applyDrawingEvent, type DrawingEvent } from './drawingEvents';

/** Stores a finished drawing and decides what follows. See `RoundDelegate` for how to add another one. */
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
  /** Shows a hint that some colours suit the word. */
  | { readonly type: 'showInkConsumableFtue' };

export type DrawEvent =
  | DrawingEvent
  | { readonly type: 'SendDrawingEvent' }
  /** Returns to the board after a failed send. */
  | { readonly type: 'KeepDrawingEvent' }
  /** Discards the drawing and leaves. */
  | { readonly type: 'QuitDrawingEvent' };

/** The parts of a round that a screen uses, independent of the result of its delegate. */
export type DrawRoundView = Pick<
  DrawRound,
  'controller' | 'events' | 'suggestedColors' | 'draft' | 'isOpen' | 'saveDraft' | 'state' | 'changes' | 'add'
>;

interface DrawRoundOptions {
  readonly suggestedColors?: ReadonlySet<number>;
  /** Milliseconds until the hint about suggested colours shows. */
  readonly introduceColorsAfter?: number;
  /** Saves the drawing on the phone, so that it survives a restart of the game. */
  readonly draft?: DrawingDraft;
}

const openStates: ReadonlySet<string> = new Set<DrawRoundState['type']>(['start', 'showInkConsumableFtue']);
/** Events that don't trigger a save: they come many times a second while a line is drawn. */
const strokeEvents: ReadonlySet<string> = new Set<DrawEvent['type']>(['PenDownEvent', 'PenMoveEvent']);

const introductionRetryDelay = 2000;
/** Milliseconds. Saving a large drawing would make a long line stutter. A page that is closed saves at once. */
const maxDraftDelay = 30_000;

const newController = <Drawing extends DrawingData>(drawing: Drawing) =>
  new DrawingController(new CommandRecorder(drawing), { tracingRecorder: new CommandRecorder(drawing) });

/**
 * Restores the drawing that was saved before a restart. An unreadable draft is deleted: otherwise the page would fail
 * each time that this game is opened.
 */
function restoredController<Drawing extends DrawingData>(drawing: Drawing, draft: DrawingDraft | undefined) {
  const begun = draft?.read();
  if (!begun) return undefined;
  // With the saved id the drawing overwrites itself if it was already stored, and doesn't appear twice.
  const controller = newController({ ...drawing, id: begun.drawingId });
  try {
    controller.restore(begun);
    return controller;
  } catch (error) {
    console.error('An unsent drawing cannot be restored', error);
    draft?.remove();
    return undefined;
  }
}

/** A drawing, from the empty board until it is sent. */
export class DrawRound<
  Drawing extends DrawingData = DrawingData,
  Result extends RoundResult = RoundResult,
> extends Round<DrawEvent, DrawRoundState, Drawn<Drawing>, Result> {
  readonly controller: DrawingController<Drawing>;
  readonly suggestedColors: ReadonlySet<number>;
  readonly draft: DrawingDraft | undefined;
  private isSaveScheduled = false;
  private hasQuit = false;

  /** `drawing` has no commands yet. It says which word is drawn, and for whom. */
  constructor(
    drawing: Drawing,
    delegate: DrawRoundDelegate<Drawing, Result>,
    { suggestedColors = new Set(), introduceColorsAfter, draft }: DrawRoundOptions = {},
  ) {
    super(delegate, { type: 'start' });
    this.controller = restoredController(drawing, draft) ?? newController(drawing);
    this.resources.add(() => this.controller.disposeDrawingController());
    this.suggestedColors = suggestedColors;
    this.draft = draft;
    this.resources.add(
      this.controller.mode.pipe(skip(1)).subscribe(({ mode }) => {
        // A new picture to trace may have been paid for, so it doesn't wait.
        if (mode === 'position') this.saveDraft();
        else this.scheduleDraftSave();
      }),
    );
    // At once: the word may have been paid for, and would be lost if the game was closed before the first line.
    if (!this.controller.isBegun) this.saveDraft();
    if (introduceColorsAfter !== undefined) this.introduceColors(introduceColorsAfter);
  }

  /** True while the drawing can still be changed. */
  get isOpen(): boolean {
    return !this.hasQuit && openStates.has(this.state.type);
  }

  /** Saves the drawing on the phone. Returns false if that failed and closing the page would lose it. */
  saveDraft(): boolean {
    const { draft, controller } = this;
    if (!draft || !this.isOpen) return true;
    return draft.save(controller.save()) || !controller.isBegun;
  }

  protected take(event: DrawEvent): void | Promise<void> {
    switch (event.type) {
      case 'SendDrawingEvent':
        return this.send();
      case 'KeepDrawingEvent':
        if (this.state.type !== 'saveFailed') return;
        this.takeBack();
        this.emit({ type: 'start' });
        return void this.saveDraft();
      case 'QuitDrawingEvent':
        // Otherwise a drawing that failed to send would still be sent later.
        if (this.state.type === 'saveFailed') this.takeBack();
        this.hasQuit = true;
        return this.draft?.remove();
      default:
        if (this.isStored) return;
        applyDrawingEvent(this.controller, event);
        if (!strokeEvents.has(event.type)) this.scheduleDraftSave();
    }
  }

  /** Waits until no line is being drawn, since saving would make it stutter. */
  private scheduleDraftSave(): void {
    if (!this.draft || this.isSaveScheduled) return;
    this.isSaveScheduled = true;
    void whenStill(maxDraftDelay).then(() => {
      this.isSaveScheduled = false;
      this.saveDraft();
    });
  }

  /** Shows the hint after `after` milliseconds, or later if a stroke is being drawn. */
  private introduceColors(after: number): void {
    this.resources.after(after, () => {
      if (this.state.type !== 'start') return;
      if (this.controller.activeLayer.isDrawing) this.introduceColors(introductionRetryDelay);
      else this.emit({ type: 'showInkConsumableFtue' });
    });
  }

  private send(): Promise<void> | undefined {
    const { controller, suggestedColors } = this;
    if (!controller.hasDrawingStrokes || this.isStored || this.state.type === 'saving') return undefined;
    // Must come first, since it adds an unfinished tracing to the drawing.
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
    // From here on the delegate's `backup` holds the drawing. With both copies it could be sent twice, and the phone's
    // storage may have room for only one.
    this.draft?.remove();
    return this.end(drawn);
  }
}
