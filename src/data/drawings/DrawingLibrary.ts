import type { Argb, DrawingCommand } from '../../records/DrawingCommand';
import type { CanvasSize } from '../../records/DrawingData';
import { decodeDrawingText } from '../../records/drawingStream';

/** A drawing without an artist. */
export interface LibraryDrawing {
  readonly word: string;
  readonly colors: readonly Argb[];
  readonly canvasSize: CanvasSize;
  readonly commands: readonly DrawingCommand[];
  /** Milliseconds. */
  readonly drawingTime: number;
}

/** Drawings that come with the game, by their word in capitals. */
export interface DrawingLibrary {
  words(): readonly string[];
  drawing(word: string): LibraryDrawing | undefined;
}

/** The library as the build writes it. A drawing's commands stay encoded until the drawing is used. */
export interface PackedDrawings {
  readonly canvasSize: CanvasSize;
  readonly drawings: Readonly<
    Record<string, { readonly colors: readonly Argb[]; readonly time: number; readonly commands: string }>
  >;
}

export function openDrawingLibrary({ canvasSize, drawings }: PackedDrawings): DrawingLibrary {
  const words = Object.keys(drawings);
  return {
    words: () => words,
    drawing(word) {
      const packed = Object.hasOwn(drawings, word) ? drawings[word] : undefined;
      if (!packed) return undefined;
      const { colors, time, commands } = packed;
      return { word, colors, canvasSize, commands: decodeDrawingText(commands), drawingTime: time };
    },
  };
}
