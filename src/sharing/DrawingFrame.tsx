import type { ReactNode } from 'react';
import { boardRatio } from '../drawing/boardRatio';
import { FinishedDrawing } from '../drawing/FinishedDrawing';
import type { DrawingData } from '../records/DrawingData';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import styles from './sharing.module.css';

interface DrawingFrameProps {
  readonly drawing: DrawingData | 'missing' | undefined;
  /** Width in screen pixels. */
  readonly width: number;
  /** True while the drawing's picture is being prepared for sharing. */
  readonly isPreparing: boolean;
  /** Shown over the finished drawing, or in its place if `isCovered` is set. */
  readonly children?: ReactNode;
  readonly isCovered?: boolean;
}

/** White paper with a drawing, or with a message about it. */
export function DrawingFrame({ drawing, width, isPreparing, children, isCovered }: DrawingFrameProps) {
  const isThere = drawing !== undefined && drawing !== 'missing';
  return (
    <div className={styles.frame} style={{ width, height: width / boardRatio }}>
      {isThere && !isCovered && <FinishedDrawing drawing={drawing} width={width} />}
      {isThere && children}
      {!drawing && <LoadingSpinner size={40} caption="Fetching..." />}
      {drawing === 'missing' && (
        <p role="alert">This drawing cannot be shown. Please check your connection.</p>
      )}
      {isPreparing && (
        <div className={styles.busy}>
          <LoadingSpinner size={40} caption="Preparing Image..." />
        </div>
      )}
    </div>
  );
}
