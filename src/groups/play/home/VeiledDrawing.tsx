import { useEffect, useRef } from 'react';
import { BackendError } from '../../../backend/BackendError';
import { DrawingPictures } from '../../../registry/contracts/DrawingPictures';
import { service } from '../../../registry/services';
import { useLoadedOrMissing } from '../../../ui/loading/useLoadedOrMissing';
import styles from './VeiledDrawing.module.css';

/** Width in pixels to which the drawing is reduced. So few that it can't be recognised. */
const minPoints = 9;
const side = minPoints * 16;

/**
 * A blurred drawing that the player hasn't guessed yet. Blurred once on a canvas, since a CSS filter would be slow
 * while scrolling.
 */
export function VeiledDrawing({ drawingKey }: { readonly drawingKey: string }) {
  const veil = useRef<HTMLCanvasElement>(null);
  // Without a picture the paper is white, and the player can guess all the same.
  const drawing = useLoadedOrMissing(() => loadPicture(drawingKey), drawingKey);
  useEffect(() => {
    const context = veil.current?.getContext('2d');
    if (context && drawing && drawing !== 'missing') blur(context, drawing);
  }, [drawing]);
  return <canvas ref={veil} className={styles.veil} width={side} height={side} />;
}

async function loadPicture(drawingKey: string): Promise<CanvasImageSource> {
  const image = new Image();
  image.src = await service(DrawingPictures).addressOf(drawingKey);
  await image.decode().catch(() => {
    throw new BackendError('unavailable', `The picture of ${drawingKey} has not arrived`);
  });
  return image;
}

/** Reduces the drawing to a few pixels and enlarges it step by step. Every step makes it softer. */
function blur(context: CanvasRenderingContext2D, drawing: CanvasImageSource): void {
  context.imageSmoothingQuality = 'high';
  context.fillStyle = '#fff';
  context.fillRect(0, 0, side, side);
  context.drawImage(drawing, 0, 0, minPoints, minPoints);
  for (let size = minPoints; size < side; size *= 2) {
    context.drawImage(context.canvas, 0, 0, size, size, 0, 0, size * 2, size * 2);
  }
}
