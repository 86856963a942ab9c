import { Timestamp } from '../backend/Timestamp';
import type { BoardPoint, DrawingCommand, DrawingCommandType } from '../records/DrawingCommand';
import type { CanvasSize, DrawingData } from '../records/DrawingData';
import { decodeDrawingText, encodeDrawingCommands } from '../records/drawingStream';

/** Returns milliseconds since any fixed moment. */
export type Clock = () => number;

/** Doesn't jump when the phone's clock is changed. */
const steadyClock: Clock = () => performance.now();

/** Milliseconds. Longer pauses are shortened to this, so that the guesser doesn't wait while the drawer thinks. */
const maxPause = 1000;
const maxToolPause = 100;
const toolCommands: ReadonlySet<DrawingCommandType> = new Set<DrawingCommandType>([
  'setPenSize',
  'setEraserSize',
  'setPenColor',
  'activateEraser',
  'activatePen',
]);

/** A drawing command before it gets its time. */
export type PenAction = DrawingCommand extends infer Command
  ? Command extends DrawingCommand
    ? Omit<Command, 'timeDelta'>
    : never
  : never;

/** Reads what `packCommands` has packed. */
export const unpackCommands = (packed: string): DrawingCommand[] =>
  packed.split(' ').flatMap((piece) => (piece ? decodeDrawingText(piece) : []));

const hundredths = (value: number) => Math.round(value * 100);

/** Records every pen action of a drawing with the time since the previous one. */
export class CommandRecorder<Drawing extends DrawingData = DrawingData> {
  private readonly commands: DrawingCommand[];
  private current: Drawing;
  private lastTime: number;
  /** False until a stroke is drawn, so that no pause follows the copied part of a drawing. */
  private started = false;
  private total = 0;
  private packed = '';
  private packedCount = 0;
  /** The finger's position, and the pen's position after the recorded moves. In hundredths of a board unit. */
  private finger: BoardPoint = { x: 0, y: 0 };
  private pen: BoardPoint = { x: 0, y: 0 };

  constructor(
    drawing: Drawing,
    private readonly clock: Clock = steadyClock,
  ) {
    this.commands = [...drawing.commands];
    this.current = { ...drawing, commands: this.commands };
    this.lastTime = this.now();
  }

  get drawing(): Drawing {
    return this.current;
  }

  commandTimeDelta(type: DrawingCommandType): number {
    if (!this.started) return 0;
    const cap = toolCommands.has(type) ? maxToolPause : maxPause;
    return Math.max(0, Math.min(cap, this.now() - this.lastTime));
  }

  recordCommand(command: DrawingCommand): void {
    this.total += command.timeDelta;
    this.lastTime = this.now();
    this.commands.push(command);
  }

  recordCommands(commands: readonly DrawingCommand[]): void {
    for (const command of commands) this.recordCommand(command);
  }

  /** Records a pen action with its time and returns it as a command. */
  record(action: PenAction): DrawingCommand {
    const command = { ...action, timeDelta: this.commandTimeDelta(action.type) } as DrawingCommand;
    this.recordCommand(command);
    return command;
  }

  /** Positions are rounded to hundredths, as they are stored, so that the replay shows exactly the drawn line. */
  recordPenDown(position: BoardPoint): DrawingCommand {
    this.finger = position;
    // A stored stroke can't begin above or to the left of the board. The next move leads to the finger.
    this.pen = { x: Math.max(0, hundredths(position.x)), y: Math.max(0, hundredths(position.y)) };
    const command = this.record({ type: 'penDown', position: { x: this.pen.x / 100, y: this.pen.y / 100 } });
    this.started = true;
    return command;
  }

  /** Returns undefined if the move rounds to nothing. The rounding error is added to the next move. */
  recordMove(delta: BoardPoint): DrawingCommand | undefined {
    this.finger = { x: this.finger.x + delta.x, y: this.finger.y + delta.y };
    const target = { x: hundredths(this.finger.x), y: hundredths(this.finger.y) };
    const x = (target.x - this.pen.x) / 100;
    const y = (target.y - this.pen.y) / 100;
    if (x === 0 && y === 0) return undefined;
    this.pen = target;
    return this.record({ type: 'movePen', delta: { x, y } });
  }

  /**
   * Returns all commands as one text. Packs only those since the last call, so that saving a large drawing stays
   * quick.
   */
  packCommands(): string {
    const { commands, packedCount } = this;
    if (commands.length > packedCount) {
      this.packed += `${encodeDrawingCommands(commands.slice(packedCount))} `;
      this.packedCount = commands.length;
    }
    return this.packed;
  }

  stampDrawingEnd(): void {
    this.changeMeta({ endedAt: Timestamp.now(), drawingTime: this.total });
  }

  setDrawingCanvasSize({ width, height }: CanvasSize): void {
    this.changeMeta({ canvasSize: { width, height } });
  }

  reset(): void {
    this.total = 0;
    this.started = false;
    this.commands.length = 0;
    this.packed = '';
    this.packedCount = 0;
  }

  private changeMeta(change: Partial<DrawingData['meta']>): void {
    this.current = { ...this.current, meta: { ...this.current.meta, ...change } };
  }

  private now(): number {
    return Math.floor(this.clock());
  }
}
