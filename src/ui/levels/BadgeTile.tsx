import { type Ref, useImperativeHandle, useRef } from 'react';
import { type Motion, motions } from '../motion/motions';
import { Reveal, type RevealHandle } from '../motion/Reveal';
import { badgePicture } from '../pictures/picture';
import styles from './BadgeTile.module.css';

export interface BadgeTileHandle {
  /** Pops up the badge, then fades in its label. */
  show(): Promise<void>;
}

interface BadgeTileProps {
  readonly badge: string;
  readonly label?: string;
  readonly isNew?: boolean;
  /** Without a ref, badge and label are visible from the start. */
  readonly ref?: Ref<BadgeTileHandle>;
}

/** Grows a little beyond its size and shrinks back. */
export const leap: Motion = {
  frames: [
    { scale: '0', opacity: 0 },
    { scale: '1.2', opacity: 1, offset: 0.75 },
    { scale: '1', opacity: 1 },
  ],
  duration: 400,
};

export function BadgeTile({ badge, label = '', isNew = false, ref }: BadgeTileProps) {
  const image = useRef<RevealHandle>(null);
  const text = useRef<RevealHandle>(null);
  useImperativeHandle(
    ref,
    () => ({
      async show() {
        void image.current?.show();
        await text.current?.show();
      },
    }),
    [],
  );
  return (
    <div className={styles.tile}>
      <Reveal ref={image} motion={leap} shown={!ref}>
        <img src={badgePicture(badge)} alt="" />
      </Reveal>
      <div className={styles.label}>
        <Reveal ref={text} motion={motions.fade} shown={!ref}>
          {label}
          {isNew && <small>New badge!</small>}
        </Reveal>
      </div>
    </div>
  );
}
