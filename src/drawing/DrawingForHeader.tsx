import { useEffect, useRef } from 'react';
import { SoundButton } from '../ui/buttons/SoundButton';
import { HeaderPill } from '../ui/frame/HeaderPill';
import { type FramePlayer, FrameSequence } from '../ui/pictures/FrameSequence';
import { picture, smallPicture } from '../ui/pictures/picture';
import styles from './DrawingForHeader.module.css';

interface DrawingForHeaderProps {
  readonly word: string;
  /** Shortened by the caller. */
  readonly recipient: string;
  /** Opens the reference images. Without it the button is hidden. */
  readonly onInspiration?: () => unknown;
  /** The owl on the button moves to attract attention. */
  readonly nudging?: boolean;
  readonly height?: number;
}

/** Shows above the canvas what is drawn and for whom. */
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

function WavingOwl() {
  const owl = useRef<FramePlayer>(null);
  useEffect(() => void owl.current?.play(), []);
  const name = 'inspiration/owl_idle_animation/insp_owl_idle_';
  return <FrameSequence ref={owl} name={name} source={smallPicture(`films/${name}`)} duration={2000} />;
}
