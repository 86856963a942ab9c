import { steadyHeight } from './steadyHeight';

export interface Size {
  readonly width: number;
  readonly height: number;
}

/** The design size of every screen, in design pixels. */
const designSize: Size = { width: 390, height: 844 };
const designRatio = designSize.height / designSize.width;

/** Largest ratio of width to height. In wider windows the stage stands in the middle. */
const widestStage = 0.75;
const tabletSide = 600;

/** Returns the part of a window that the game fills. CSS has it as `--stage-width` and `--stage-height`. */
export function stageIn(window: Size): Size {
  const { width, height } = window;
  if (width > height) return { width: height / designRatio, height };
  return { width: Math.min(width, height * widestStage), height };
}

/** Returns how many screen pixels a design pixel has, so that the whole design fits on a screen of this size. */
export function scaleFactor({ width, height }: Size): number {
  const ratio = height / width;
  return ratio > designRatio || Number.isNaN(ratio) ? width / designSize.width : height / designSize.height;
}

let current: Size | undefined;
// Comes before all listeners that measure again.
globalThis.addEventListener?.('resize', () => (current = undefined));

/** Returns the current size of the stage. Cheap: the window is only measured after it has changed. */
export function screenSize(): Size {
  if (typeof window === 'undefined') return designSize;
  current ??= stageIn({ width: window.innerWidth, height: steadyHeight() });
  return current;
}

/** Converts design pixels to screen pixels, as `calc(N * var(--u))` does in CSS. */
export function scaleToScreen(length: number): number {
  return length * scaleFactor(screenSize());
}

export function percentOfScreenWidth(percent: number): number {
  return (percent * screenSize().width) / 100;
}

export function isTabletLayout({ width, height }: Size = screenSize()): boolean {
  const side = Math.min(width, height);
  return side >= tabletSide || Number.isNaN(side);
}

export interface ScreenMetrics extends Size {
  readonly top: number;
  readonly bottom: number;
  readonly left: number;
  readonly right: number;
  readonly safeWidth: number;
  readonly safeHeight: number;
}

/** Returns the stage's size with the safe areas around the phone's notch and system bars. */
export function screenMetrics(): ScreenMetrics {
  const { width, height } = screenSize();
  const style = getComputedStyle(document.documentElement);
  const padding = (side: string) => Number.parseFloat(style.getPropertyValue(`--safe-${side}`)) || 0;
  const [top, bottom, left, right] = [padding('top'), padding('bottom'), padding('left'), padding('right')];
  return {
    width,
    height,
    top,
    bottom,
    left,
    right,
    safeWidth: width - left - right,
    safeHeight: height - top - bottom,
  };
}

let ruler: CanvasRenderingContext2D | null | undefined;

/** Measures a single line of text. `font` is a CSS font; the height is rounded up. */
export function measureText(text: string, font: string): Size {
  ruler ??= document.createElement('canvas').getContext('2d');
  if (!ruler) return { width: 0, height: 0 };
  ruler.font = font;
  const { width, fontBoundingBoxAscent, fontBoundingBoxDescent } = ruler.measureText(text);
  return { width, height: Math.ceil(fontBoundingBoxAscent + fontBoundingBoxDescent) };
}
