import type { CSSProperties, ReactNode } from 'react';
import { useCover } from '../overlays/useCover';
import { type PictureName, picture } from '../pictures/picture';
import styles from './ResultStage.module.css';

interface ResultStageProps {
  readonly label?: string;
  readonly className?: string;
  readonly children: ReactNode;
}

/** The night that falls over a board when its round is over: every result is shown on it. */
export function ResultStage({ label, className = '', children }: ResultStageProps) {
  return (
    <section ref={useCover()} className={`${styles.stage} ${className}`} aria-label={label}>
      {children}
    </section>
  );
}

/** Clear of the phone's own bars. */
export const stageContent = styles.content;

interface StageRaysProps {
  /** Where their square begins, if not around the middle. */
  readonly top?: CSSProperties['top'];
  /** Faint and blue, where nothing was won. */
  readonly isCold?: boolean;
}

/** The light of a success. */
export const StageRays = ({ top, isCold }: StageRaysProps) => (
  <div className={styles.rays} style={{ top }} data-cold={isCold} />
);

/** Looks in from below. */
export const StageFigure = ({ name }: { readonly name: PictureName }) => (
  <img className={styles.figure} src={picture(name)} alt="" />
);
