export interface BrushSizeOption {
  readonly level: number;
  /** Diameter in the size panel, in design pixels. */
  readonly dot: number;
  /** Width of the line, in board units. */
  readonly width: number;
}

/** For both pencil and eraser. */
export const brushSizes: readonly BrushSizeOption[] = [
  { level: 1, dot: 8, width: 2.5 },
  { level: 2, dot: 12, width: 8 },
  { level: 3, dot: 18, width: 13.5 },
  { level: 4, dot: 24, width: 20 },
  { level: 5, dot: 28, width: 28 },
  { level: 6, dot: 30, width: 42 },
];
