import { useState } from 'react';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { picture } from '../../ui/pictures/picture';
import styles from './TraceControls.module.css';

interface TraceControlsProps {
  readonly onPreview: () => void;
  readonly onRemove: () => void;
}

/** Buttons at the canvas's edge while the player traces. Folded away, only their arrow covers the canvas. */
export function TraceControls({ onPreview, onRemove }: TraceControlsProps) {
  const [isFolded, setFolded] = useState(false);
  return (
    <div className={styles.controls} data-folded={isFolded || undefined}>
      <SoundButton
        label={isFolded ? 'Show the picture’s buttons' : 'Fold away'}
        className={styles.fold}
        onTap={() => setFolded(!isFolded)}
      >
        <img src={picture('back_button')} alt="" />
      </SoundButton>
      {!isFolded && (
        <>
          <SoundButton label="Look at the drawing alone" onTap={onPreview}>
            <img src={picture('inspiration/insprtn_preview_icn')} alt="" />
          </SoundButton>
          <SoundButton label="Remove the picture" onTap={onRemove}>
            <img src={picture('inspiration/insprtn_close_icn')} alt="" />
          </SoundButton>
        </>
      )}
    </div>
  );
}
