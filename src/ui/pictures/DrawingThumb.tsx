import { useEffect, useState } from 'react';
import { DrawingPictures } from '../../registry/contracts/DrawingPictures';
import { service } from '../../registry/services';
import { LoadingSpinner } from '../loading/LoadingSpinner';
import styles from './DrawingThumb.module.css';

interface DrawingThumbProps {
  readonly drawingKey: string;
  /** Blurs the drawing, so that only its colours can be seen. */
  readonly isSecret?: boolean;
  readonly label?: string;
}

type Found = { readonly key: string; readonly address?: string; readonly isOver?: boolean };

/** A small image of a drawing that fills its parent; white paper if there is no drawing. */
export function DrawingThumb({ drawingKey, isSecret, label = '' }: DrawingThumbProps) {
  const [found, setFound] = useState<Found>({ key: '' });
  useEffect(() => {
    let isHere = true;
    service(DrawingPictures)
      .addressOf(drawingKey)
      .then(
        (address) => isHere && setFound({ key: drawingKey, address }),
        () => isHere && setFound({ key: drawingKey, isOver: true }),
      );
    return () => {
      isHere = false;
    };
  }, [drawingKey]);
  const { address, isOver } = found.key === drawingKey ? found : { address: undefined, isOver: false };
  const end = () => setFound({ key: drawingKey, address, isOver: true });
  return (
    <span className={styles.paper} data-secret={isSecret || undefined}>
      {address && (
        <img src={address} alt={label} onLoad={end} onError={end} data-waiting={!isOver || undefined} />
      )}
      {!isOver && <LoadingSpinner />}
    </span>
  );
}
