/** A colour with transparency as one 32-bit number: alpha, red, green, blue. */
export type Argb = number;

export const BLACK: Argb = 0xff000000;
export const WHITE: Argb = 0xffffffff;

/** A position or a distance on the board, in board units. */
export interface BoardPoint {
  readonly x: number;
  readonly y: number;
}

/**
 * Kinds of commands with their codes in stored drawings. `movePen` is stored as one of the three moves of different
 * size.
 */
export const DrawingCommandType = {
  unknown: 0,
  setPenSize: 1,
  setEraserSize: 2,
  setPenColor: 3,
  penDown: 4,
  penUp: 5,
  movePen4: 6,
  movePen8: 7,
  movePen16: 8,
  activateEraser: 9,
  activatePen: 10,
  trashDrawing: 11,
  undoStroke: 12,
  movePen: 100,
} as const;
export type DrawingCommandType = keyof typeof DrawingCommandType;

interface Timed<Type extends DrawingCommandType> {
  readonly type: Type;
  /** Milliseconds since the previous command. */
  readonly timeDelta: number;
}

interface StoredMove<Type extends DrawingCommandType> extends Timed<Type> {
  /** Hundredths of a board unit, as integers. */
  readonly dx: number;
  readonly dy: number;
}

export interface SetPenSizeCommand extends Timed<'setPenSize'> {
  readonly size: number;
}
export interface SetEraserSizeCommand extends Timed<'setEraserSize'> {
  readonly size: number;
}
export interface SetPenColorCommand extends Timed<'setPenColor'> {
  readonly color: Argb;
}
export interface PenDownCommand extends Timed<'penDown'> {
  readonly position: BoardPoint;
}
export interface MovePenCommand extends Timed<'movePen'> {
  readonly delta: BoardPoint;
}
export type PenUpCommand = Timed<'penUp'>;
export type ActivateEraserCommand = Timed<'activateEraser'>;
export type ActivatePenCommand = Timed<'activatePen'>;
export type TrashDrawingCommand = Timed<'trashDrawing'>;
export type UndoStrokeCommand = Timed<'undoStroke'>;
export type MovePen4Command = StoredMove<'movePen4'>;
export type MovePen8Command = StoredMove<'movePen8'>;
export type MovePen16Command = StoredMove<'movePen16'>;

/** One action of the pen. A drawing is a list of these, not of pixels. */
export type DrawingCommand =
  | SetPenSizeCommand
  | SetEraserSizeCommand
  | SetPenColorCommand
  | PenDownCommand
  | PenUpCommand
  | MovePenCommand
  | MovePen4Command
  | MovePen8Command
  | MovePen16Command
  | ActivateEraserCommand
  | ActivatePenCommand
  | TrashDrawingCommand
  | UndoStrokeCommand;
