import type { Size } from '../../ui/units';

/** Where a picture lies on the canvas. */
export interface FrameBox extends Size {
  readonly x: number;
  readonly y: number;
}

const minSize = 50;
const firstShare = 0.8;

/** `ratio` is width by height. */
export const fitToRatio = ({ width, height }: Size, ratio: number): Size =>
  ratio >= 1 ? { width, height: width / ratio } : { width: height * ratio, height };

/** In the middle, with some room around it. */
export function firstBox(canvas: Size, ratio: number): FrameBox {
  const side = firstShare * Math.min(canvas.width, canvas.height);
  const size = fitToRatio({ width: side, height: side }, ratio);
  return { ...size, x: (canvas.width - size.width) / 2, y: (canvas.height - size.height) / 2 };
}

/** Up to half of the picture may leave the canvas. */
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

/** Larger or smaller around its middle; as it was when it would outgrow the canvas or be hard to touch. */
export function scaledBox(box: FrameBox, scale: number, canvas: Size): FrameBox {
  const [width, height] = [box.width * scale, box.height * scale];
  const isTooLarge = width > canvas.width || height > canvas.height;
  const isTooSmall = scale < 1 && Math.min(width, height) < minSize;
  if (isTooLarge || isTooSmall || !Number.isFinite(scale)) return box;
  const grown = { width, height, x: box.x - (width - box.width) / 2, y: box.y - (height - box.height) / 2 };
  return movedBox(grown, 0, 0, canvas);
}
