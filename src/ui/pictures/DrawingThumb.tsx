import { useState } from 'react';
import { DrawingPictures } from '../../registry/contracts/DrawingPictures';
import { service } from '../../registry/services';
import { useLoaded } from '../../state/useLoaded';
import { LoadingSpinner } from '../loading/LoadingSpinner';
import styles from './DrawingThumb.module.css';

interface DrawingThumbProps {
  readonly drawingKey: string;
  /** Blurs the drawing, so that only its colours can be seen. */
  readonly isSecret?: boolean;
  readonly label?: string;
}

/** A small image of a drawing that fills its parent; white paper if there is no drawing. */
export function DrawingThumb({ drawingKey, isSecret, label = '' }: DrawingThumbProps) {
  // Without a picture the address is empty.
  const address = useLoaded(
    () =>
      service(DrawingPictures)
        .addressOf(drawingKey)
        .catch(() => ''),
    drawingKey,
  );
  const [paintedKey, setPaintedKey] = useState('');
  const isOver = address === '' || paintedKey === drawingKey;
  const end = () => setPaintedKey(drawingKey);
  return (
    <span className={styles.paper} data-secret={isSecret || undefined}>
      {address && (
        <img src={address} alt={label} onLoad={end} onError={end} data-waiting={!isOver || undefined} />
      )}
      {!isOver && <LoadingSpinner />}
    </span>
  );
}
