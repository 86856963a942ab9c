import { BehaviorSubject, Subject } from 'rxjs';
import type { Argb, BoardPoint, DrawingCommand } from '../records/DrawingCommand';
import type { CanvasSize, DrawingData } from '../records/DrawingData';
import type { InspirationAsset } from '../records/InspirationAsset';
import type { ImageLayout, PenTools, UnsentBoard, UnsentInspiration } from '../records/UnsentBoard';
import { Disposer, type Release } from '../state/Disposer';
import { type CommandRecorder, type PenAction, unpackCommands } from './CommandRecorder';
import { DrawingLayer } from './DrawingLayer';
import { type InspirationModeValue, noInspiration, type PlacedImage } from './InspirationMode';
import { firstTools, toolsAfter } from './PenTools';

/** Milliseconds before the player can trace a placed image. */
const tracingPause = 1000;

interface ControllerOptions<Drawing extends DrawingData> {
  /** Needed for tracing reference images, which has a layer of its own. */
  readonly tracingRecorder?: CommandRecorder<Drawing>;
}

/** A reference image was removed from the canvas. */
export interface InspirationEnd {
  readonly asset: InspirationAsset;
  /** True if the player applied the tracing. */
  readonly isApplied: boolean;
}

/** Turns what the player does on the canvas and in the tool tray into recorded strokes. */
export class DrawingController<Drawing extends DrawingData = DrawingData> {
  readonly mainLayer: DrawingLayer<Drawing>;
  readonly tracingLayer?: DrawingLayer<Drawing>;
  readonly mode = new BehaviorSubject<InspirationModeValue>(noInspiration);
  /** True if the visible layer has strokes by the player, so that it can be sent or applied. */
  readonly hasContent = new BehaviorSubject(false);
  /** True once a tracing has become part of this drawing. */
  inspirationApplied = false;
  /** Reference images that cost nothing more for this drawing. */
  readonly takenImages: InspirationAsset[] = [];
  placedImage?: PlacedImage;
  readonly inspirationEnds = new Subject<InspirationEnd>();

  private chosenTools = firstTools;
  /** The reference image of a restored drawing, until `resumeInspiration` puts it back. */
  private savedInspiration:
    | { readonly inspiration: UnsentInspiration; readonly traced: DrawingCommand[] }
    | undefined;
  private copiedStrokes = 0;
  /** Where the pen rests after the other hand has changed the tool. The next move begins a stroke there. */
  private restingPen: BoardPoint | undefined;
  private cancelTracingStart: Release = () => {};
  private board?: CanvasSize;
  private readonly resources = new Disposer();

  constructor(mainRecorder: CommandRecorder<Drawing>, options: ControllerOptions<Drawing> = {}) {
    const main = new DrawingLayer(mainRecorder);
    this.mainLayer = main;
    this.resources.add(main.changes.subscribe(() => this.setHasContent(main.strokes.length > 0)));
    if (options.tracingRecorder) {
      const tracing = new DrawingLayer(options.tracingRecorder);
      this.tracingLayer = tracing;
      this.resources.add(
        tracing.changes.subscribe(() => this.setHasContent(tracing.strokes.length > this.copiedStrokes)),
      );
    }
  }

  /** What has been recorded so far. */
  get drawing(): Drawing {
    return this.mainLayer.recorder.drawing;
  }

  get activeLayer(): DrawingLayer<Drawing> {
    return this.tracing ?? this.mainLayer;
  }

  /**
   * The tools that the player chose. Layers are reset and have tools of their own, so each stroke sets these first.
   */
  get tools(): PenTools {
    return this.chosenTools;
  }

  /** True once the player has done anything, even if only chosen a colour or an image. */
  get isBegun(): boolean {
    return this.drawing.commands.length > 0 || this.mode.value.asset !== undefined;
  }

  /** True if there are strokes, copied ones included, that would be lost. */
  get hasDrawingStrokes(): boolean {
    return this.activeLayer.strokes.length > 0;
  }

  /** Returns everything on the board, to be saved on the phone. */
  save(): UnsentBoard {
    const { mode, asset } = this.mode.value;
    const { recorder } = this.mainLayer;
    const traced = this.tracingLayer?.recorder.packCommands() ?? '';
    return {
      drawingId: this.drawing.id,
      ...(this.board && { canvasSize: this.board }),
      tools: this.tools,
      drawn: recorder.packCommands(),
      inspirationApplied: this.inspirationApplied,
      takenImages: this.takenImages,
      ...(asset && {
        inspiration: {
          asset,
          mode: mode === 'position' || mode === 'preview' ? mode : 'trace',
          traced,
          copiedStrokes: this.copiedStrokes,
          ...(this.placedImage?.layout && { layout: this.placedImage.layout }),
        },
      }),
    };
  }

  /** Restores what `save` returned. */
  restore({ canvasSize, tools, drawn, inspirationApplied, takenImages, inspiration }: UnsentBoard): void {
    this.takenImages.push(...(takenImages ?? (inspiration ? [inspiration.asset] : [])));
    this.board = canvasSize;
    this.chosenTools = tools;
    this.inspirationApplied = inspirationApplied;
    this.mainLayer.replay(unpackCommands(drawn));
    this.endOpenStroke();
    this.savedInspiration = inspiration && { inspiration, traced: unpackCommands(inspiration.traced) };
  }

  /** Puts back the reference image of a restored drawing, if it had one. */
  resumeInspiration(lay: (asset: InspirationAsset, layout?: ImageLayout) => PlacedImage): void {
    const { tracingLayer, savedInspiration } = this;
    this.savedInspiration = undefined;
    if (!tracingLayer || !savedInspiration) return;
    const { asset, mode, layout, copiedStrokes } = savedInspiration.inspiration;
    this.placedImage = lay(asset, layout);
    if (mode !== 'position') this.placedImage.markApplied();
    this.copiedStrokes = copiedStrokes;
    this.mode.next({ mode, asset });
    tracingLayer.replay(savedInspiration.traced);
    this.endOpenStroke();
  }

  penDown(position: BoardPoint): void {
    this.endOpenStroke();
    this.applyChosenTools();
    const layer = this.activeLayer;
    layer.applyCommandToLayer(layer.recorder.recordPenDown(position));
  }

  movePen(delta: BoardPoint): void {
    if (this.restingPen) this.penDown(this.restingPen);
    const layer = this.activeLayer;
    if (!layer.isDrawing) return;
    const command = layer.recorder.recordMove(delta);
    if (command) layer.applyCommandToLayer(command);
  }

  penUp(): void {
    this.endOpenStroke();
  }

  /** Takes back the stroke that is being drawn. */
  cancelStroke(): void {
    if (this.activeLayer.isDrawing) this.undo();
    else this.endOpenStroke();
  }

  setPenSize(size: number): void {
    this.changeTool({ type: 'setPenSize', size });
  }

  setEraserSize(size: number): void {
    this.changeTool({ type: 'setEraserSize', size });
  }

  setPenColor(color: Argb): void {
    this.changeTool({ type: 'setPenColor', color });
  }

  activateEraser(): void {
    this.changeTool({ type: 'activateEraser' });
  }

  activatePen(): void {
    this.changeTool({ type: 'activatePen' });
  }

  undo(): void {
    this.endOpenStroke();
    const { tracing } = this;
    // Undo while tracing can't remove strokes from before the tracing.
    if (tracing && tracing.strokes.length <= this.copiedStrokes) return;
    this.perform({ type: 'undoStroke' });
  }

  trash(): void {
    this.endOpenStroke();
    const { tracing } = this;
    if (tracing) this.copiedStrokes = 0;
    this.perform({ type: 'trashDrawing' });
    if (tracing) this.mainLayer.resetDrawingLayer();
  }

  /**
   * Returns the board size in board units for a canvas of this size on screen. A started drawing keeps its size, so
   * that no line moves when the phone is turned or the window resized.
   */
  boardFor(shown: CanvasSize): CanvasSize {
    if (!this.board || !this.isBegun) {
      if (this.board?.width !== shown.width || this.board.height !== shown.height) this.board = shown;
    }
    return this.board;
  }

  /** Returns the drawing ready to be stored: the open stroke ended, board size and times filled in. */
  finishDrawing(): Drawing {
    this.endOpenStroke();
    if (this.tracing) this.applyTracing();
    const { recorder } = this.mainLayer;
    if (this.board) recorder.setDrawingCanvasSize(this.board);
    recorder.stampDrawingEnd();
    return { ...recorder.drawing, commands: [...recorder.drawing.commands] };
  }

  /** Puts a reference image on the canvas. Replaces the previous one and discards its tracing. */
  placeInspiration(asset: InspirationAsset, image: PlacedImage): void {
    if (!this.tracingLayer || asset.id === this.mode.value.asset?.id) return;
    this.endOpenStroke();
    this.endInspiration(false);
    this.placedImage = image;
    this.mode.next({ mode: 'position', asset });
  }

  /** Removes the reference image. The tracing stays in the drawing. */
  removeInspiration(): void {
    this.endOpenStroke();
    this.mergeTracing();
    this.endInspiration(false);
  }

  startTracing(): void {
    const { tracingLayer } = this;
    if (!tracingLayer || this.mode.value.mode !== 'position') return;
    this.endOpenStroke();
    this.placedImage?.markApplied();
    this.changeMode('startTrace');
    tracingLayer.resetDrawingLayer();
    this.copiedStrokes = this.mainLayer.strokes.length;
    this.mainLayer.replayDrawingInto(tracingLayer);
    this.cancelTracingStart = this.resources.after(tracingPause, () => {
      this.changeMode('trace');
      this.setHasContent(false);
    });
  }

  applyTracing(): void {
    this.endOpenStroke();
    this.mergeTracing();
    this.endInspiration(true);
  }

  /** Shows the drawing without the reference image. */
  showPreview(): void {
    if (this.mode.value.mode !== 'trace') return;
    this.endOpenStroke();
    this.changeMode('preview');
  }

  backToTracing(): void {
    if (this.tracingLayer && this.mode.value.mode === 'preview') this.changeMode('trace');
  }

  disposeDrawingController(): void {
    this.resources.dispose();
  }

  /** Makes the tracing part of the drawing. */
  private mergeTracing(): void {
    const { tracing } = this;
    if (!tracing || tracing.strokes.length <= this.copiedStrokes) return;
    this.inspirationApplied = true;
    this.mainLayer.resetDrawingLayer();
    tracing.replayDrawingInto(this.mainLayer);
  }

  private endInspiration(isApplied: boolean): void {
    const { asset } = this.mode.value;
    if (!asset) return;
    this.cancelTracingStart();
    this.placedImage = undefined;
    this.mode.next(noInspiration);
    this.copiedStrokes = 0;
    this.tracingLayer?.resetDrawingLayer();
    this.setHasContent(this.hasDrawingStrokes);
    this.inspirationEnds.next({ asset, isApplied });
  }

  /** The tracing layer while it is visible. */
  private get tracing(): DrawingLayer<Drawing> | undefined {
    const { mode } = this.mode.value;
    return mode === 'trace' || mode === 'preview' ? this.tracingLayer : undefined;
  }

  private changeMode(mode: InspirationModeValue['mode']): void {
    this.mode.next({ ...this.mode.value, mode });
  }

  private setHasContent(hasContent: boolean): void {
    if (this.hasContent.value !== hasContent) this.hasContent.next(hasContent);
  }

  private perform(action: PenAction): void {
    const layer = this.activeLayer;
    layer.applyCommandToLayer(layer.recorder.record(action));
  }

  private changeTool(action: PenAction): void {
    this.chosenTools = toolsAfter(this.tools, action);
    const place = this.activeLayer.currentStroke.points.at(-1) ?? this.restingPen;
    this.endOpenStroke();
    this.perform(action);
    this.restingPen = place;
  }

  private endOpenStroke(): void {
    this.restingPen = undefined;
    if (this.activeLayer.isDrawing) this.perform({ type: 'penUp' });
  }

  /** Sets the chosen tools on a layer that was reset or hidden, since its own may differ. */
  private applyChosenTools(): void {
    const { color, penSize, eraserSize, erasing } = this.tools;
    const layer = this.activeLayer;
    if (layer.tools.color !== color) this.perform({ type: 'setPenColor', color });
    if (layer.tools.penSize !== penSize) this.perform({ type: 'setPenSize', size: penSize });
    if (layer.tools.eraserSize !== eraserSize) this.perform({ type: 'setEraserSize', size: eraserSize });
    if (layer.tools.erasing !== erasing) this.perform({ type: erasing ? 'activateEraser' : 'activatePen' });
  }
}
