import { useLayoutEffect, useRef, useState } from 'react';
import { SoundButton } from '../ui/buttons/SoundButton';
import { HeaderPill } from '../ui/frame/HeaderPill';
import { prefersCalm } from '../ui/motion/calm';
import { picture, pictureFrames } from '../ui/pictures/picture';
import styles from './DrawingForHeader.module.css';

interface DrawingForHeaderProps {
  readonly word: string;
  /** Shortened by the caller. */
  readonly recipient: string;
  /** Opens the reference images; without it there is no button. */
  readonly onInspiration?: () => unknown;
  /** The owl on the button asks for attention. */
  readonly nudging?: boolean;
  readonly height?: number;
}

/** What is drawn and for whom, above the canvas. */
export function DrawingForHeader({
  word,
  recipient,
  onInspiration,
  nudging = false,
  height,
}: DrawingForHeaderProps) {
  return (
    <div className={styles.row}>
      <HeaderPill height={height}>
        Drawing <b>{word.toUpperCase()}</b> for {recipient}
      </HeaderPill>
      {onInspiration && (
        <SoundButton label="Inspiration" className={styles.owl} onTap={onInspiration}>
          {nudging ? <WavingOwl /> : <img src={picture('inspiration/insprtn_owl_dummy')} alt="" />}
        </SoundButton>
      )}
    </div>
  );
}

const owlTime = 2000;

function WavingOwl() {
  const image = useRef<HTMLImageElement>(null);
  const [frames] = useState(() => pictureFrames('inspiration/owl_idle_animation/insp_owl_idle_'));
  useLayoutEffect(() => {
    if (prefersCalm()) return;
    const start = performance.now();
    let request = 0;
    const show = (now: number) => {
      const index = Math.min(frames.length - 1, Math.floor(((now - start) / owlTime) * frames.length));
      const frame = frames[Math.max(0, index)];
      if (image.current && frame) image.current.src = frame;
      if (index < frames.length - 1) request = requestAnimationFrame(show);
    };
    request = requestAnimationFrame(show);
    return () => cancelAnimationFrame(request);
  }, [frames]);
  return <img ref={image} src={frames[0]} alt="" />;
}
