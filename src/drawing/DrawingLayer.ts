import { Subject } from 'rxjs';
import type { Argb, BoardPoint, DrawingCommand } from '../records/DrawingCommand';
import type { DrawingData } from '../records/DrawingData';
import type { PenTools } from '../records/UnsentBoard';
import type { CommandRecorder } from './CommandRecorder';
import { firstTools, strokeWith, toolsAfter } from './PenTools';
import { noStroke, type Stroke } from './Stroke';

/** The live state of one drawing: its strokes and the pen for the next one. Changed only by commands. */
export class DrawingLayer<Drawing extends DrawingData = DrawingData> {
  private readonly list: Stroke[] = [];
  private readonly counts = new Map<Argb, number>();
  /** Points of the last stroke. Extended in place, so that a move costs the same however long the stroke is. */
  private points: BoardPoint[] = [];
  private open = noStroke();
  private pen: BoardPoint = { x: 0, y: 0 };
  private changeNumber = 0;
  private currentTools = firstTools;

  /** Emits whenever the visible strokes change. */
  readonly changes = new Subject<number>();

  constructor(readonly recorder: CommandRecorder<Drawing>) {}

  /** Oldest first, including the stroke that is being drawn. */
  get strokes(): readonly Stroke[] {
    return this.list;
  }

  /** Has no points while nothing is being drawn. */
  get currentStroke(): Stroke {
    return this.open;
  }

  get isDrawing(): boolean {
    return this.open.points.length > 0;
  }

  get tools(): PenTools {
    return this.currentTools;
  }

  /** Number of strokes per pen colour. */
  get colorUseCounts(): ReadonlyMap<Argb, number> {
    return this.counts;
  }

  applyCommandToLayer(command: DrawingCommand): void {
    switch (command.type) {
      case 'penDown':
        this.pen = command.position;
        this.startStroke(command.position);
        this.counts.set(this.tools.color, (this.counts.get(this.tools.color) ?? 0) + 1);
        break;
      case 'movePen':
        this.pen = { x: this.pen.x + command.delta.x, y: this.pen.y + command.delta.y };
        this.addStrokePoint(this.pen);
        break;
      case 'penUp':
        this.endStroke();
        break;
      case 'trashDrawing':
        this.clearLayer();
        break;
      case 'undoStroke':
        this.undoLastStroke();
        break;
      default:
        this.currentTools = toolsAfter(this.tools, command);
    }
  }

  /** Clears the layer and its recorder, and resets the tools. */
  resetDrawingLayer(): void {
    this.currentTools = firstTools;
    this.recorder.reset();
    this.changeNumber = 0;
    this.clearLayer();
  }

  /** Copies this drawing, with its times, into another layer. */
  replayDrawingInto(target: DrawingLayer): void {
    target.replay([...this.recorder.drawing.commands]);
  }

  /** Applies recorded commands. Their times stay as they are. */
  replay(commands: readonly DrawingCommand[]): void {
    for (const command of commands) this.applyCommandToLayer(command);
    this.recorder.recordCommands(commands);
  }

  private startStroke(point: BoardPoint): void {
    this.points = [point];
    this.open = strokeWith(this.tools, this.points);
    this.list.push(this.open);
    this.publish();
  }

  private addStrokePoint(point: BoardPoint): void {
    if (this.list.length === 0) return;
    this.points.push(point);
    this.open = strokeWith(this.tools, this.points);
    this.list[this.list.length - 1] = this.open;
    this.publish();
  }

  private endStroke(): void {
    this.open = noStroke(this.tools.erasing);
    this.publish();
  }

  private undoLastStroke(): void {
    const undone = this.list.pop();
    const count = undone && this.counts.get(undone.color);
    if (undone && count !== undefined) this.counts.set(undone.color, count - 1);
    this.points = [...(this.list[this.list.length - 1]?.points ?? [])];
    this.endStroke();
  }

  private clearLayer(): void {
    this.list.length = 0;
    this.counts.clear();
    this.endStroke();
  }

  private publish(): void {
    this.changes.next(this.changeNumber++);
  }
}
