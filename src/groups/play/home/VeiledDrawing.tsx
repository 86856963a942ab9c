import { useEffect, useRef } from 'react';
import { tryUntilDone } from '../../../data/tryUntilDone';
import { DrawingPictures } from '../../../registry/contracts/DrawingPictures';
import { service } from '../../../registry/services';
import styles from './VeiledDrawing.module.css';

/** So few points that nobody can read the drawing. */
const minPoints = 9;
const side = minPoints * 16;

/** The colours of a drawing that is still to be guessed, blurred once and not while they move. */
export function VeiledDrawing({ drawingKey }: { readonly drawingKey: string }) {
  const veil = useRef<HTMLCanvasElement>(null);
  useEffect(() => {
    let isHere = true;
    const show = async () => {
      const drawing = await loadPicture(drawingKey);
      const context = isHere && veil.current?.getContext('2d');
      if (context) blur(context, drawing);
    };
    // White paper with its points can be played as well.
    void tryUntilDone(show, () => isHere);
    return () => {
      isHere = false;
    };
  }, [drawingKey]);
  return <canvas ref={veil} className={styles.veil} width={side} height={side} />;
}

async function loadPicture(drawingKey: string): Promise<CanvasImageSource> {
  const image = new Image();
  image.src = await service(DrawingPictures).addressOf(drawingKey);
  await image.decode();
  return image;
}

/** Every enlargement by two softens the edges once more. */
function blur(context: CanvasRenderingContext2D, drawing: CanvasImageSource): void {
  context.imageSmoothingQuality = 'high';
  context.fillStyle = '#fff';
  context.fillRect(0, 0, side, side);
  context.drawImage(drawing, 0, 0, minPoints, minPoints);
  for (let size = minPoints; size < side; size *= 2) {
    context.drawImage(context.canvas, 0, 0, size, size, 0, 0, size * 2, size * 2);
  }
}
