import type { Argb, BoardPoint, DrawingCommand } from '../records/DrawingCommand';
import type { CanvasSize } from '../records/DrawingData';
import { firstTools, strokeWith, toolsAfter } from './PenTools';
import { noStroke, type Stroke } from './Stroke';

/** Turns the commands of a stored drawing back into strokes, on a board of any size. */
export class ReplayPen {
  private readonly finished: Stroke[] = [];
  private current = noStroke();
  private points: BoardPoint[] = [];
  private position: BoardPoint = { x: 0, y: 0 };
  private tools = firstTools;
  private readonly scaleX: number;
  private readonly scaleY: number;
  private readonly widthScale: number;

  constructor(
    recorded: CanvasSize,
    target: CanvasSize,
    /** Replaces every recorded colour. */
    private readonly overrideColor?: Argb,
  ) {
    this.scaleX = target.width / recorded.width;
    this.scaleY = target.height / recorded.height;
    this.widthScale = Math.max(this.scaleX, this.scaleY);
  }

  get strokes(): readonly Stroke[] {
    return this.finished;
  }

  get currentStroke(): Stroke {
    return this.current;
  }

  apply(command: DrawingCommand): void {
    switch (command.type) {
      case 'penDown':
        this.points = [];
        this.moveTo(command.position);
        break;
      case 'movePen':
        this.moveTo({ x: this.position.x + command.delta.x, y: this.position.y + command.delta.y });
        break;
      case 'penUp':
        if (this.current.points.length > 0) this.finished.push(this.current);
        this.lift();
        break;
      case 'undoStroke':
        this.finished.pop();
        this.lift();
        break;
      case 'trashDrawing':
        this.finished.length = 0;
        this.lift();
        break;
      default:
        this.tools = toolsAfter(this.tools, command);
    }
  }

  private moveTo(position: BoardPoint): void {
    this.position = position;
    this.points.push({ x: position.x * this.scaleX, y: position.y * this.scaleY });
    const color = this.overrideColor ?? this.tools.color;
    this.current = strokeWith({ ...this.tools, color }, this.points, this.widthScale);
  }

  private lift(): void {
    this.points = [];
    this.current = noStroke(this.tools.erasing);
  }
}
