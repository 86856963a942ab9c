import { useEffect, useRef } from 'react';
import { drawingImagePath } from '../../../records/DrawingData';
import { StorageService } from '../../../registry/contracts/StorageService';
import { service } from '../../../registry/services';
import styles from './VeiledDrawing.module.css';

/** So few points that nobody can read the drawing, and that nothing has to be blurred while it moves. */
const width = 12;
const height = 12;

/** The colours of a drawing that is still to be guessed. */
export function VeiledDrawing({ drawingKey }: { readonly drawingKey: string }) {
  const veil = useRef<HTMLCanvasElement>(null);
  useEffect(() => {
    let isHere = true;
    const show = async () => {
      const image = new Image();
      image.src = await service(StorageService).downloadUrlCached(drawingImagePath(drawingKey));
      await image.decode();
      const context = isHere && veil.current?.getContext('2d');
      if (!context) return;
      context.imageSmoothingQuality = 'high';
      context.fillStyle = '#fff';
      context.fillRect(0, 0, width, height);
      context.drawImage(image, 0, 0, width, height);
    };
    // White paper with its points can be played as well.
    show().catch((error) => console.error('A drawing has no picture', error));
    return () => {
      isHere = false;
    };
  }, [drawingKey]);
  return <canvas ref={veil} className={styles.veil} width={width} height={height} />;
}
