import { type CSSProperties, type ReactNode, useState } from 'react';
import { isPageDark } from '../loading/BusyOverlay';
import { useCover } from '../overlays/useCover';
import { type PictureName, picture } from '../pictures/picture';
import styles from './ResultStage.module.css';

interface ResultStageProps {
  readonly label?: string;
  readonly className?: string;
  readonly children: ReactNode;
}

/** The dark layer over the board that every result is shown on. */
export function ResultStage({ label, className = '', children }: ResultStageProps) {
  // After a `BusyOverlay` the white board would flash up if the stage faded in.
  const [isDarkBefore] = useState(isPageDark);
  return (
    <section
      ref={useCover()}
      className={`${styles.stage} ${className}`}
      aria-label={label}
      data-dark-before={isDarkBefore || undefined}
      data-toasts="top"
    >
      {children}
    </section>
  );
}

/** Class for content that has to stay clear of the phone's status and navigation bars. */
export const stageContent = styles.content;

interface StageRaysProps {
  /** Upper edge of the rays; vertically centred by default. */
  readonly top?: CSSProperties['top'];
  /** Faint and blue, for results without a win. */
  readonly isCold?: boolean;
}

/** Light rays behind a result. */
export const StageRays = ({ top, isCold }: StageRaysProps) => (
  <div className={styles.rays} style={{ top }} data-cold={isCold} />
);

/** A character at the lower edge. */
export const StageFigure = ({ name }: { readonly name: PictureName }) => (
  <img className={styles.figure} src={picture(name)} alt="" />
);
