import { type ReactNode, useState } from 'react';
import type { InspirationMode } from '../../drawing/InspirationMode';
import { type PictureName, picture } from '../../ui/pictures/picture';
import styles from './InspirationStrip.module.css';

/** Steps without drawing tools, which show this text in their place. */
const steps: Readonly<
  Partial<Record<InspirationMode, { readonly text: string; readonly icon: PictureName }>>
> = {
  position: {
    text: 'Resize & place this image on the canvas',
    icon: 'inspiration/insprtn_edit_mode_icn',
  },
  startTrace: { text: 'Now, start tracing the image', icon: 'inspiration/insprtn_tracing_icn' },
  preview: { text: 'You are in preview mode!', icon: 'inspiration/insprtn_preview_icn' },
};

export const isInspirationStepAction = (mode: InspirationMode): boolean => mode in steps;

interface InspirationStripProps {
  readonly mode: InspirationMode;
  /** The main button, on screens that have no other space for it. */
  readonly action?: ReactNode;
}

/** Covers the drawing tools, which must be the next element: what was there slides out while the new panel slides in. */
export function InspirationStrip({ mode, action }: InspirationStripProps) {
  const [[before, now], setModes] = useState([mode, mode]);
  if (now !== mode) setModes([now, mode]);
  const goesBack = before === 'preview' && now === 'trace';
  return [...new Set([before, now])].map((shown) => {
    const step = steps[shown];
    return (
      step && (
        <div
          key={shown}
          className={styles.strip}
          data-leaving={shown !== now || undefined}
          data-back={goesBack || undefined}
          data-with-action={action ? '' : undefined}
          inert={shown !== now}
          role="status"
        >
          <img src={picture(step.icon)} alt="" />
          <span>{step.text}</span>
          {action}
        </div>
      )
    );
  });
}
