import { describe, expect, it, vi } from 'vitest';
import { ByteBuffer } from './ByteBuffer';
import type { DrawingCommand } from './DrawingCommand';
import {
  decodeDrawingCommands,
  decodeDrawingText,
  encodeDrawingCommands,
  encodeWithin,
} from './drawingStream';

const hex = (text: string) =>
  [...ByteBuffer.fromBase64(text).toBytes()].map((b) => b.toString(16).padStart(2, '0')).join(' ');
const move = (x: number, y: number, timeDelta = 0): DrawingCommand => ({
  type: 'movePen',
  timeDelta,
  delta: { x, y },
});
const roundTrip = (...commands: DrawingCommand[]) => decodeDrawingText(encodeDrawingCommands(commands));

describe('the drawing stream', () => {
  it('encodes a small drawing as exactly these bytes', () => {
    const drawing: DrawingCommand[] = [
      { type: 'setPenColor', timeDelta: 0, color: 0xffff0000 },
      { type: 'penDown', timeDelta: 0, position: { x: 10.5, y: 20.25 } },
      move(0.03, -0.02, 16),
      { type: 'penUp', timeDelta: 5 },
    ];
    expect(hex(encodeDrawingCommands(drawing))).toBe(
      '00 0c ff ff 00 00 10 1a 04 00 00 e9 07 00 00 19 10 3a 15 05',
    );
    expect(roundTrip(...drawing)).toEqual(drawing);
  });

  it.each([
    ['two halves of a byte', 0.07, -0.06, '18 7e'],
    ['-7 leaves the smallest form', -0.07, 0, '1c 87 00'],
    ['8 leaves it, too', 0.08, 0, '1c 08 00'],
    ['both values decide', 0.03, 1.27, '1c 03 7f'],
    ['-127 needs the large form', 0.03, -1.27, '20 03 00 7f 80'],
    ['medium', -1, 0.5, '1c e4 32'],
    ['large', -1.5, 3, '20 96 80 2c 01'],
  ])('stores a move in the smallest form: %s', (_, x, y, bytes) => {
    expect(hex(encodeDrawingCommands([move(x, y)]))).toBe(`00 ${bytes}`);
    expect(roundTrip(move(x, y))).toEqual([move(x, y)]);
  });

  it('loses no precision when a decoded drawing is stored again', () => {
    const moves = Array.from({ length: 32_767 }, (_, i) => move((i + 1) / 100, -(i + 1) / 100));
    expect(roundTrip(...moves)).toEqual(moves);
  });

  it('leaves out points of a drawing that is too large to be stored, and keeps its shape and time', () => {
    const moves = Array.from({ length: 101 }, () => move(2, 0.01, 16));
    const penDown: DrawingCommand = { type: 'penDown', timeDelta: 0, position: { x: 0, y: 0 } };
    const stored = decodeDrawingText(encodeWithin(300, [penDown, ...moves, penDown]));
    expect(stored).toEqual([
      penDown,
      ...Array.from({ length: 25 }, () => move(8, 0.04, 64)),
      move(2, 0.01, 16),
      penDown,
    ]);
  });

  it('splits moves that are too long, with the time in the first part', () => {
    const pieces = roundTrip(move(1000.01, -400, 16)) as {
      timeDelta: number;
      delta: { x: number; y: number };
    }[];
    expect(pieces.map((piece) => piece.timeDelta)).toEqual([16, 0, 0, 0]);
    expect(pieces.reduce((sum, piece) => sum + Math.round(piece.delta.x * 100), 0)).toBe(100_001);
    expect(pieces.reduce((sum, piece) => sum + Math.round(piece.delta.y * 100), 0)).toBe(-40_000);
  });

  it('preserves times of every size, pen sizes in tenths and positions on the board', () => {
    const drawing: DrawingCommand[] = [0, 255, 256, 65_535, 65_536].map((timeDelta) => ({
      type: 'undoStroke',
      timeDelta,
    }));
    drawing.push(
      { type: 'setPenSize', timeDelta: 1, size: 2.5 },
      { type: 'setEraserSize', timeDelta: 1, size: 13.5 },
      { type: 'setPenSize', timeDelta: 1, size: 42 },
    );
    expect(roundTrip(...drawing)).toEqual(drawing);
    expect(roundTrip({ type: 'penDown', timeDelta: -4, position: { x: -3, y: 7 } })).toEqual([
      { type: 'penDown', timeDelta: 0, position: { x: 0, y: 7 } },
    ]);
  });

  it('reads any bytes to their end', () => {
    vi.spyOn(console, 'debug').mockImplementation(() => {});
    // Bytes of an unknown command's time are skipped, too. Data that is cut off reads as zeros.
    expect(decodeDrawingCommands(new ByteBuffer([7, (13 << 2) | 2, 1, 2, 5 << 2, 4 << 2, 100]))).toEqual([
      { type: 'penUp', timeDelta: 0 },
      { type: 'penDown', timeDelta: 0, position: { x: 1, y: 0 } },
    ]);
    let seed = 1;
    const noise = () => {
      seed = (seed * 48_271) % 0x7fffffff;
      return seed & 255;
    };
    for (let run = 0; run < 200; run++)
      decodeDrawingCommands(new ByteBuffer(Array.from({ length: 300 }, noise)));
    expect(decodeDrawingText('')).toEqual([]);
    expect(encodeDrawingCommands([])).toBe('AA==');
    expect(() => decodeDrawingText('%%%')).toThrow();
  });
});
