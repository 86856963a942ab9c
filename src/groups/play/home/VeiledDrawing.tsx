import { useEffect, useRef } from 'react';
import { tryUntilDone } from '../../../data/tryUntilDone';
import { renderDrawingPng } from '../../../drawing/renderDrawingPng';
import { drawingImagePath } from '../../../records/DrawingData';
import { GroupPlayService } from '../../../registry/contracts/GroupPlayService';
import { StorageService } from '../../../registry/contracts/StorageService';
import { service } from '../../../registry/services';
import styles from './VeiledDrawing.module.css';

/** So few points that nobody can read the drawing. */
const fewest = 9;
const side = fewest * 16;

/** The colours of a drawing that is still to be guessed, blurred once and not while they move. */
export function VeiledDrawing({ drawingKey }: { readonly drawingKey: string }) {
  const veil = useRef<HTMLCanvasElement>(null);
  useEffect(() => {
    let isHere = true;
    const show = async () => {
      const drawing = await loadPicture(drawingKey).catch(() => paintPicture(drawingKey));
      const context = isHere && veil.current?.getContext('2d');
      if (context) blur(context, drawing);
    };
    // It may arrive after its drawing; white paper with its points can be played as well.
    void tryUntilDone(show, () => isHere);
    return () => {
      isHere = false;
    };
  }, [drawingKey]);
  return <canvas ref={veil} className={styles.veil} width={side} height={side} />;
}

async function loadPicture(drawingKey: string): Promise<CanvasImageSource> {
  const image = new Image();
  image.src = await service(StorageService).downloadUrlCached(drawingImagePath(drawingKey));
  await image.decode();
  return image;
}

/** Robots send no pictures. */
async function paintPicture(drawingKey: string): Promise<CanvasImageSource> {
  const drawing = await service(GroupPlayService).fetchGroupDrawing(drawingKey);
  const png = drawing && (await renderDrawingPng(drawing));
  if (!png) throw new Error(`There is no drawing ${drawingKey}`);
  return createImageBitmap(new Blob([png as Uint8Array<ArrayBuffer>]));
}

/** Every enlargement by two softens the edges once more. */
function blur(context: CanvasRenderingContext2D, drawing: CanvasImageSource): void {
  context.imageSmoothingQuality = 'high';
  context.fillStyle = '#fff';
  context.fillRect(0, 0, side, side);
  context.drawImage(drawing, 0, 0, fewest, fewest);
  for (let size = fewest; size < side; size *= 2) {
    context.drawImage(context.canvas, 0, 0, size, size, 0, 0, size * 2, size * 2);
  }
}
