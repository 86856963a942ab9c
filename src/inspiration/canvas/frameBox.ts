import type { Size } from '../../ui/units';

/** Position and size of a picture on the canvas. */
export interface FrameBox extends Size {
  readonly x: number;
  readonly y: number;
}

const minSize = 50;
const firstShare = 0.8;

/** Returns the largest size with this ratio of width to height that fits. */
export const fitToRatio = ({ width, height }: Size, ratio: number): Size =>
  ratio >= 1 ? { width, height: width / ratio } : { width: height * ratio, height };

/** Returns a new picture's position: in the middle, with some space around it. */
export function firstBox(canvas: Size, ratio: number): FrameBox {
  const side = firstShare * Math.min(canvas.width, canvas.height);
  const size = fitToRatio({ width: side, height: side }, ratio);
  return { ...size, x: (canvas.width - size.width) / 2, y: (canvas.height - size.height) / 2 };
}

/** Moves the picture. Up to half of it may leave the canvas. */
export function movedBox(box: FrameBox, dx: number, dy: number, canvas: Size): FrameBox {
  const { width, height } = box;
  const within = (value: number, size: number, room: number) =>
    Math.min(Math.max(value, -size / 2), room - size / 2);
  return {
    width,
    height,
    x: within(box.x + dx, width, canvas.width),
    y: within(box.y + dy, height, canvas.height),
  };
}

/**
 * Scales the picture around its middle. Returns `box` unchanged if the result would be larger than the canvas or too
 * small to touch.
 */
export function scaledBox(box: FrameBox, scale: number, canvas: Size): FrameBox {
  const [width, height] = [box.width * scale, box.height * scale];
  const isTooLarge = width > canvas.width || height > canvas.height;
  const isTooSmall = scale < 1 && Math.min(width, height) < minSize;
  if (isTooLarge || isTooSmall || !Number.isFinite(scale)) return box;
  const grown = { width, height, x: box.x - (width - box.width) / 2, y: box.y - (height - box.height) / 2 };
  return movedBox(grown, 0, 0, canvas);
}
