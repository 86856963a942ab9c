import { useEffect, useRef, useState } from 'react';
import { usePaintOn } from '../../drawing/usePaintOn';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { LoadingSpinner } from '../../ui/loading/LoadingSpinner';
import type { Size } from '../../ui/units';
import { inspirationImageUrl } from '../inspirationPicture';
import type { ReferenceFrame } from './ReferenceFrame';
import styles from './ReferenceImageView.module.css';
import { watchFingers } from './watchFingers';

interface ReferenceImageViewProps {
  readonly frame: ReferenceFrame;
  /** Size of the canvas on the screen. */
  readonly canvas: Size;
  /** True while the player is placing the picture. */
  readonly isMovable: boolean;
  readonly onRemove: () => void;
}

const corners = ['topLeft', 'bottomLeft', 'bottomRight'] as const;

/**
 * Shows the pale picture above the strokes, in a layer of its own, so that moving it doesn't repaint the drawing. The
 * whole canvas accepts gestures, so that a small picture can be pinched, too.
 */
export function ReferenceImageView({ frame, canvas, isMovable, onRemove }: ReferenceImageViewProps) {
  const layer = useRef<HTMLDivElement>(null);
  const image = useRef<HTMLImageElement>(null);
  const border = useRef<HTMLDivElement>(null);
  const [loading, setLoading] = useState<'loading' | 'loaded' | 'failed'>('loading');
  const { width, height } = canvas;
  useEffect(() => frame.setCanvas({ width, height }), [frame, width, height]);

  usePaintOn(frame.box, () => {
    const box = frame.box.value;
    if (!box || !frame.canvas || !image.current) return;
    const scale = width / frame.canvas.width;
    const place = `translate(${box.x * scale}px, ${box.y * scale}px)`;
    // Only scales the picture: a new layout at each step is too much for slow phones.
    const stretch = (box.width * scale) / width;
    image.current.style.cssText = `width: ${width}px; height: ${(width * box.height) / box.width}px; transform: ${place} scale(${stretch})`;
    if (border.current) {
      border.current.style.cssText = `width: ${box.width * scale}px; height: ${box.height * scale}px; transform: ${place}`;
    }
  });

  useEffect(() => {
    if (!layer.current || !isMovable) return;
    const toFrame = (length: number) => (length * (frame.canvas?.width ?? width)) / width;
    const widthNow = () => frame.box.value?.width ?? 0;
    let widthBefore = 0;
    return watchFingers(layer.current, {
      onMove: (dx, dy) => frame.move(toFrame(dx), toFrame(dy)),
      onPinchStart: () => {
        widthBefore = widthNow();
      },
      onPinch: (scale) => frame.resize(widthBefore * scale),
      onPull: (growth) => frame.resize(widthNow() + toFrame(growth)),
    });
  }, [frame, isMovable, width]);

  const { word } = frame.asset;
  return (
    <div ref={layer} className={styles.layer} data-movable={isMovable || undefined}>
      <img
        ref={image}
        className={styles.picture}
        src={inspirationImageUrl(frame.asset)}
        alt={`${word.toLowerCase()}, to be traced`}
        onLoad={({ currentTarget: { naturalWidth, naturalHeight } }) => {
          frame.setRatio(naturalWidth / naturalHeight);
          setLoading('loaded');
        }}
        onError={() => {
          frame.setRatio(1);
          setLoading('failed');
        }}
      />
      {isMovable && (
        <div ref={border} className={styles.border}>
          {loading === 'loading' && <LoadingSpinner size={30} />}
          {loading === 'failed' && 'The picture could not be loaded'}
          {corners.map((corner) => (
            <i key={corner} className={styles.corner} data-corner={corner} />
          ))}
          <SoundButton label="Remove the picture" className={styles.remove} onTap={onRemove}>
            <i />
          </SoundButton>
        </div>
      )}
    </div>
  );
}
