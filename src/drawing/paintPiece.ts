import type { Argb } from '../records/DrawingCommand';
import type { InkPiece } from './InkLine';
import type { Stroke } from './Stroke';

function cssColor(color: Argb): string {
  return `rgb(${(color >>> 16) & 255} ${(color >>> 8) & 255} ${color & 255} / ${(color >>> 24) / 255})`;
}

/**
 * Fills one piece of a stroke. On a transparent layer the eraser clears, so that what lies below shows; on an opaque
 * picture it paints white.
 */
export function paintPiece(
  canvas: CanvasRenderingContext2D,
  stroke: Stroke,
  piece: InkPiece,
  opaque = false,
): void {
  canvas.globalCompositeOperation = stroke.isEraser && !opaque ? 'destination-out' : 'source-over';
  canvas.fillStyle = cssColor(stroke.color);
  canvas.fill(piece.path, 'nonzero');
}
