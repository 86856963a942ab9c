import { useState } from 'react';
import { renderDrawingPng } from '../drawing/renderDrawingPng';
import { DepthButton } from '../ui/buttons/DepthButton';
import { useClose } from '../ui/overlays/useClose';
import { percentOfScreenWidth } from '../ui/units';
import { DrawingFrame } from './DrawingFrame';
import { offerDrawing } from './offerDrawing';
import styles from './sharing.module.css';
import { useDrawing } from './useDrawing';

/** Lets players share their own drawing while others are guessing it. */
export function DrawingSharePopup({ drawingId }: { readonly drawingId: string }) {
  const close = useClose();
  const found = useDrawing(drawingId);
  const drawing = found === 'missing' ? undefined : found;
  const [isSharing, setSharing] = useState(false);
  const width = Math.min(percentOfScreenWidth(67.41), 512);
  const share = async () => {
    if (!drawing) return;
    setSharing(true);
    await offerDrawing(drawingId, renderDrawingPng(drawing), () => setSharing(false));
  };
  return (
    <div className={styles.page}>
      <h2 className={styles.word}>{drawing?.meta.word.word ?? '--'}</h2>
      <DrawingFrame drawing={found} width={width} isPreparing={isSharing} />
      <div className={styles.pair} style={{ width }}>
        <DepthButton label="Okay" width="100%" fontSize={22} onTap={() => close()} />
        <DepthButton
          label="Share"
          width="100%"
          fontSize={22}
          color="share"
          disabled={!drawing || isSharing}
          onTap={share}
        />
      </div>
    </div>
  );
}
