import type { ReactNode } from 'react';
import { boardRatio } from '../drawing/boardRatio';
import { FinishedDrawing } from '../drawing/FinishedDrawing';
import type { DrawingData } from '../records/DrawingData';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import styles from './sharing.module.css';

interface DrawingFrameProps {
  readonly drawing: DrawingData | 'gone' | undefined;
  /** In screen pixels. */
  readonly width: number;
  /** Its picture is being painted for others. */
  readonly isPreparing: boolean;
  /** In place of the finished drawing, or over it. */
  readonly children?: ReactNode;
  readonly isCovered?: boolean;
}

/** White paper with a drawing, or with what there is to say about it. */
export function DrawingFrame({ drawing, width, isPreparing, children, isCovered }: DrawingFrameProps) {
  const isThere = drawing !== undefined && drawing !== 'gone';
  return (
    <div className={styles.frame} style={{ width, height: width / boardRatio }}>
      {isThere && !isCovered && <FinishedDrawing drawing={drawing} width={width} />}
      {isThere && children}
      {!drawing && <LoadingSpinner size={40} />}
      {drawing === 'gone' && <p role="alert">This drawing cannot be shown. Is there a connection?</p>}
      {isPreparing && (
        <div className={styles.busy}>
          <LoadingSpinner size={40} caption="Preparing Image..." />
        </div>
      )}
    </div>
  );
}
