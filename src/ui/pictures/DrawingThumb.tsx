import { useEffect, useEffectEvent, useState } from 'react';
import { DrawingPictures } from '../../registry/contracts/DrawingPictures';
import { service } from '../../registry/services';
import { LoadingSpinner } from '../loading/LoadingSpinner';
import { useLoadedOrMissing } from '../loading/useLoadedOrMissing';
import styles from './DrawingThumb.module.css';

interface DrawingThumbProps {
  readonly drawingKey: string;
  /** Blurs the drawing, so that only its colours can be seen. */
  readonly isSecret?: boolean;
  readonly label?: string;
  /** Called when the drawing is there, or known to be missing. */
  readonly onSettled?: () => void;
}

/** A small image of a drawing that fills its parent. */
export function DrawingThumb({ drawingKey, isSecret, label = '', onSettled }: DrawingThumbProps) {
  const address = useLoadedOrMissing(() => service(DrawingPictures).addressOf(drawingKey), drawingKey);
  const [image, setImage] = useState({ address: '', isShown: false });
  const isLoaded = image.address === address;
  const isShown = isLoaded && image.isShown;
  const isMissing = address === 'missing' || (isLoaded && !image.isShown);
  const isSettled = isShown || isMissing;
  const settle = useEffectEvent(() => onSettled?.());
  useEffect(() => {
    if (isSettled) settle();
  }, [isSettled]);
  return (
    <span className={styles.paper} data-secret={isSecret || undefined}>
      {address && address !== 'missing' && (
        <img
          src={address}
          alt={label}
          onLoad={() => setImage({ address, isShown: true })}
          onError={() => setImage({ address, isShown: false })}
          data-waiting={!isShown || undefined}
        />
      )}
      {isMissing && (
        <svg className={styles.missing} viewBox="0 0 24 24" role="img" aria-label="No picture">
          <path d="M8 4h10a2 2 0 0 1 2 2v10M4.6 4.6A2 2 0 0 0 4 6v12a2 2 0 0 0 2 2h12a2 2 0 0 0 1.4-.6M4 17l5-5 8 8M3 3l18 18" />
        </svg>
      )}
      {!isShown && !isMissing && <LoadingSpinner />}
    </span>
  );
}
