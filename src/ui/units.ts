import { steadyHeight } from './steadyHeight';

export interface Size {
  readonly width: number;
  readonly height: number;
}

/** Every screen is laid out against this size, in design pixels. */
export const designSize: Size = { width: 390, height: 844 };
const designRatio = designSize.height / designSize.width;

/** Shorter and wider windows than this show the stage in their middle. */
const widestStage = 0.75;
const tabletSide = 600;

/** The part of a window that the game fills; `--stage-width` and `--stage-height` are the same in CSS. */
export function stageIn(window: Size): Size {
  const { width, height } = window;
  if (width > height) return { width: height / designRatio, height };
  return { width: Math.min(width, height * widestStage), height };
}

/** Design pixels to screen pixels, so that the whole design stays visible on a screen of this size. */
export function scaleFactor({ width, height }: Size): number {
  const ratio = height / width;
  return ratio > designRatio || Number.isNaN(ratio) ? width / designSize.width : height / designSize.height;
}

let current: Size | undefined;

/** The size of the stage now. Reading it is cheap: the window is measured only after it has changed. */
export function screenSize(): Size {
  if (typeof window === 'undefined') return designSize;
  if (!current) {
    current = stageIn({ width: window.innerWidth, height: steadyHeight() });
    window.addEventListener('resize', () => (current = undefined), { once: true });
  }
  return current;
}

/** A length of the design on this screen, as `calc(N * var(--u))` in CSS. */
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

/** The stage with the paddings that the phone's notch and bars ask for. */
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

/** The size of one unbroken line of text. `font` as in CSS; the height is rounded up. */
export function measureText(text: string, font: string): Size {
  ruler ??= document.createElement('canvas').getContext('2d');
  if (!ruler) return { width: 0, height: 0 };
  ruler.font = font;
  const { width, fontBoundingBoxAscent, fontBoundingBoxDescent } = ruler.measureText(text);
  return { width, height: Math.ceil(fontBoundingBoxAscent + fontBoundingBoxDescent) };
}
