import { ByteBuffer } from './ByteBuffer';
import {
  type Argb,
  type BoardPoint,
  type DrawingCommand,
  DrawingCommandType,
  type MovePenCommand,
} from './DrawingCommand';

/** Longest move that one stored command can hold, in hundredths of a board unit. */
const LONGEST_MOVE = 0x7fff;
const LONGEST_TIME = 0xffffff;

const typeByCode = new Map<number, DrawingCommandType>(
  Object.entries(DrawingCommandType).map(([type, code]) => [code, type as DrawingCommandType]),
);

/** Encodes a drawing as text for its document. */
export function encodeDrawingCommands(commands: readonly DrawingCommand[]): string {
  const bytes = [0];
  for (const command of commands) encodeCommand(command, bytes);
  return new ByteBuffer(bytes).toBase64();
}

/**
 * Encodes a drawing as text of at most this length. Hours of drawing take more, and lose every second point of their lines
 * until they fit.
 */
export function encodeWithin(most: number, commands: readonly DrawingCommand[]): string {
  const text = encodeDrawingCommands(commands);
  if (text.length <= most) return text;
  const joined = joinMoves(commands);
  return joined.length < commands.length ? encodeWithin(most, joined) : text;
}

/** Makes one move of every two that follow each other. */
function joinMoves(commands: readonly DrawingCommand[]): DrawingCommand[] {
  const joined: DrawingCommand[] = [];
  let first: MovePenCommand | undefined;
  for (const command of commands) {
    if (command.type !== 'movePen' || !first) {
      joined.push(command);
      first = command.type === 'movePen' ? command : undefined;
      continue;
    }
    const delta = { x: first.delta.x + command.delta.x, y: first.delta.y + command.delta.y };
    joined[joined.length - 1] = { ...first, timeDelta: first.timeDelta + command.timeDelta, delta };
    first = undefined;
  }
  return joined;
}

/** Decodes a stored drawing. Damaged bytes give a damaged drawing. Fails if the text isn't Base64. */
export function decodeDrawingText(text: string): DrawingCommand[] {
  return decodeDrawingCommands(ByteBuffer.fromBase64(text));
}

export function decodeDrawingCommands(buffer: ByteBuffer): DrawingCommand[] {
  const commands: DrawingCommand[] = [];
  let strange: number | undefined;
  buffer.readByte(); // Version of the format. There is only one so far.
  while (!buffer.atEnd) {
    const header = buffer.readByte();
    const type = commandTypeForCode(header);
    if (type === 'unknown') strange ??= header;
    const timeDelta = readCommandTime(buffer, header);
    const command = readCommand(buffer, type, timeDelta);
    if (command) commands.push(command);
  }
  // Logs only the first one, since a damaged drawing may hold hundreds of thousands.
  if (strange !== undefined) console.debug(`CMD TYPE unknown = ${codeOf(strange)} : ${strange}`);
  return commands;
}

function commandTypeForCode(header: number): DrawingCommandType {
  return typeByCode.get(codeOf(header)) ?? 'unknown';
}

const codeOf = (header: number) => (header >>> 2) & 63;

function readCommandTime(buffer: ByteBuffer, header: number): number {
  return buffer.readLittleEndian(header & 3);
}

function readCommand(
  buffer: ByteBuffer,
  type: DrawingCommandType,
  timeDelta: number,
): DrawingCommand | undefined {
  switch (type) {
    case 'setPenSize':
    case 'setEraserSize':
      return { type, timeDelta, size: buffer.readLittleEndian(2) / 10 };
    case 'setPenColor':
      return { type, timeDelta, color: readColor(buffer) };
    case 'penDown': {
      const x = buffer.readLittleEndian(4) / 100;
      const y = buffer.readLittleEndian(4) / 100;
      return { type, timeDelta, position: { x, y } };
    }
    case 'movePen4': {
      const both = buffer.readByte();
      return move(timeDelta, signed((both >>> 4) & 7, both & 0x80), signed(both & 7, both & 0x08));
    }
    case 'movePen8': {
      const dx = buffer.readByte();
      const dy = buffer.readByte();
      return move(timeDelta, signed(dx & 0x7f, dx & 0x80), signed(dy & 0x7f, dy & 0x80));
    }
    case 'movePen16': {
      const dx = buffer.readLittleEndian(2);
      const dy = buffer.readLittleEndian(2);
      return move(timeDelta, signed(dx & 0x7fff, dx & 0x8000), signed(dy & 0x7fff, dy & 0x8000));
    }
    case 'penUp':
    case 'activateEraser':
    case 'activatePen':
    case 'trashDrawing':
    case 'undoStroke':
      return { type, timeDelta };
    default:
      return undefined;
  }
}

function readColor(buffer: ByteBuffer): Argb {
  let color = 0;
  for (let i = 0; i < 4; i++) color = color * 256 + buffer.readByte();
  return color;
}

function signed(magnitude: number, negative: number): number {
  return negative && magnitude ? -magnitude : magnitude;
}

function move(timeDelta: number, dx: number, dy: number): MovePenCommand {
  return { type: 'movePen', timeDelta, delta: { x: dx / 100, y: dy / 100 } };
}

/** Appends the command's bytes to `bytes`, and returns them. */
function encodeCommand(command: DrawingCommand, bytes: number[]): number[] {
  const { type, timeDelta } = command;
  switch (type) {
    case 'setPenSize':
    case 'setEraserSize':
      encodeCommandHeader(type, timeDelta, bytes);
      return add(bytes, 2, scaled(command.size, 10, 0xffff));
    case 'setPenColor':
      return encodePenColor(command.color, timeDelta, bytes);
    case 'penDown':
      return encodePenDown(command.position, timeDelta, bytes);
    case 'movePen':
      return encodeMove(command.delta, timeDelta, bytes);
    case 'movePen4':
      return encodeMove4(command.dx, command.dy, timeDelta, bytes);
    case 'movePen8':
      return encodeMove8(command.dx, command.dy, timeDelta, bytes);
    case 'movePen16':
      return encodeMove16(command.dx, command.dy, timeDelta, bytes);
    default:
      return DrawingCommandType[type] ? encodeCommandHeader(type, timeDelta, bytes) : bytes;
  }
}

/** Appends the command's code with the number of time bytes, then the time. */
function encodeCommandHeader(type: DrawingCommandType, timeDelta: number, bytes: number[]): number[] {
  const time = Math.min(LONGEST_TIME, Math.trunc(timeDelta) || 0);
  const width = time <= 0 ? 0 : time <= 0xff ? 1 : time <= 0xffff ? 2 : 3;
  bytes.push((DrawingCommandType[type] << 2) | width);
  return add(bytes, width, time);
}

function encodePenColor(color: Argb, timeDelta: number, bytes: number[]): number[] {
  encodeCommandHeader('setPenColor', timeDelta, bytes);
  for (const shift of [24, 16, 8, 0]) bytes.push((color >>> shift) & 255);
  return bytes;
}

function encodePenDown(position: BoardPoint, timeDelta: number, bytes: number[]): number[] {
  encodeCommandHeader('penDown', timeDelta, bytes);
  add(bytes, 4, scaled(position.x, 100, 0xffffffff));
  return add(bytes, 4, scaled(position.y, 100, 0xffffffff));
}

/** Appends a move in the smallest form that can hold it. A move that is too long for any form is split. */
function encodeMove(delta: BoardPoint, timeDelta: number, bytes: number[]): number[] {
  const dx = truncated(delta.x, 100);
  const dy = truncated(delta.y, 100);
  const least = Math.min(dx, dy);
  const most = Math.max(dx, dy);
  if (least >= -6 && most <= 7) return encodeMove4(dx, dy, timeDelta, bytes);
  if (least >= -126 && most <= 127) return encodeMove8(dx, dy, timeDelta, bytes);
  if (least >= -LONGEST_MOVE && most <= LONGEST_MOVE) return encodeMove16(dx, dy, timeDelta, bytes);
  splitMove(delta).forEach((piece, index) => {
    encodeMove(piece, index === 0 ? timeDelta : 0, bytes);
  });
  return bytes;
}

function encodeMove4(dx: number, dy: number, timeDelta: number, bytes: number[]): number[] {
  encodeCommandHeader('movePen4', timeDelta, bytes);
  bytes.push(signBit(dx, 0x80) | ((Math.abs(dx) & 7) << 4) | signBit(dy, 0x08) | (Math.abs(dy) & 7));
  return bytes;
}

function encodeMove8(dx: number, dy: number, timeDelta: number, bytes: number[]): number[] {
  encodeCommandHeader('movePen8', timeDelta, bytes);
  bytes.push(signBit(dx, 0x80) | (Math.abs(dx) & 0x7f), signBit(dy, 0x80) | (Math.abs(dy) & 0x7f));
  return bytes;
}

function encodeMove16(dx: number, dy: number, timeDelta: number, bytes: number[]): number[] {
  encodeCommandHeader('movePen16', timeDelta, bytes);
  add(bytes, 2, signBit(dx, 0x8000) | (Math.abs(dx) & 0x7fff));
  return add(bytes, 2, signBit(dy, 0x8000) | (Math.abs(dy) & 0x7fff));
}

/** Splits a long move into parts that each fit one stored command. No hundredth is lost by rounding. */
function splitMove(delta: BoardPoint): BoardPoint[] {
  const dx = truncated(delta.x, 100);
  const dy = truncated(delta.y, 100);
  const count = Math.ceil(Math.max(Math.abs(dx), Math.abs(dy)) / LONGEST_MOVE);
  const part = (whole: number, index: number) =>
    (Math.trunc((whole * (index + 1)) / count) - Math.trunc((whole * index) / count)) / 100;
  return Array.from({ length: count }, (_, index) => ({ x: part(dx, index), y: part(dy, index) }));
}

/** Truncates towards zero, but corrects rounding errors: 0.29 x 100 is 28.999… and means 29. */
function truncated(value: number, factor: number): number {
  const product = value * factor;
  if (!Number.isFinite(product)) return 0;
  const nearest = Math.round(product);
  return (Math.abs(product - nearest) < 1e-6 ? nearest : Math.trunc(product)) + 0;
}

function scaled(value: number, factor: number, most: number): number {
  return Math.min(most, Math.max(0, truncated(value, factor)));
}

function signBit(value: number, bit: number): number {
  return value < 0 ? bit : 0;
}

/** Appends an unsigned value with this number of bytes, the least significant first. */
function add(bytes: number[], count: number, value: number): number[] {
  for (let i = 0; i < count; i++) bytes.push((value >>> (8 * i)) & 255);
  return bytes;
}
