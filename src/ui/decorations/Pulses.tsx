import { picture } from '../pictures/picture';
import styles from './decorations.module.css';

/** Discs that grow and fade behind something that needs attention. */
export function RingPulseEmitter({ color = '#282770' }: { color?: string }) {
  return (
    <div className={styles.layer} aria-hidden="true">
      {[0, 400, 800].map((delay) => (
        <span
          key={delay}
          className={`${styles.pulse} ${styles.ring}`}
          style={{ background: color, animationDelay: `${delay}ms` }}
        />
      ))}
    </div>
  );
}

/** `cornered` makes a round halo, for a button near the screen's edges, which would cut off the wide ones. */
export function SquarePulseEmitter({ cornered }: { cornered?: boolean }) {
  return (
    <div className={styles.layer} data-cornered={cornered || undefined} aria-hidden="true">
      {[0, 600, 1200, 1800].map((delay) => (
        <span
          key={delay}
          className={`${styles.pulse} ${styles.square}`}
          style={{ animationDelay: `${delay}ms` }}
        />
      ))}
    </div>
  );
}

export function GlobeRingBurst() {
  return (
    <div className={styles.layer} aria-hidden="true">
      {[1000, 1400, 1800].map((delay) => (
        <img
          key={delay}
          className={`${styles.pulse} ${styles.globe}`}
          style={{ animationDelay: `${delay}ms` }}
          src={picture('ftue_globe_pulsate_ring')}
          alt=""
        />
      ))}
    </div>
  );
}
