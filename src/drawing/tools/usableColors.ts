import type { Argb } from '../../records/DrawingCommand';

/** The count of a colour that never runs out. */
export const UNLIMITED_COLOR_COUNT = -65535;

export interface CountedColor {
  readonly color: Argb;
  /** Drawings left with it. */
  readonly count: number;
}

/** The owned colours that can still be drawn with, in the purse's order. */
export function usableColors<Color extends CountedColor>(owned: Iterable<Color>): Color[] {
  return [...owned].filter(({ count }) => count >= 1 || count === UNLIMITED_COLOR_COUNT);
}

/** For boards without a purse behind them. */
export const defaultColors: readonly CountedColor[] = [
  0xff000000, 0xffff4b55, 0xffff9803, 0xffffc400, 0xff3fb55b, 0xff34aaff, 0xff3d46a8, 0xffa06bff, 0xffff5fa8,
  0xff8a5a36,
].map((color) => ({ color, count: UNLIMITED_COLOR_COUNT }));
