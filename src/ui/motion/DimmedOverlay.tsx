import type { ReactNode } from 'react';
import styles from './DimmedOverlay.module.css';
import { Entrance } from './Entrance';
import { FadeInOnShow } from './FadeInOnShow';
import type { Motion } from './motions';

const grow: Motion = { frames: [{ scale: '0' }, { scale: '1' }], duration: 305, easing: 'ease-in-out' };

/** Darkens the whole stage; then its content grows in the middle. */
export function DimmedOverlay({ children }: { children: ReactNode }) {
  return (
    <FadeInOnShow delay={0} duration={305} className={styles.veil}>
      <Entrance motion={grow} delay={495}>
        {children}
      </Entrance>
    </FadeInOnShow>
  );
}
