import styles from './CountdownLabel.module.css';
import { formatCountdown } from './formatCountdown';
import { picture } from './pictures/picture';
import { useCountdown } from './useCountdown';

interface TimerIconProps {
  readonly size: number;
  /** For pages where players stay: anything that moves there would keep the phone busy. */
  readonly isStill?: boolean;
}

/** A small clock whose hand moves in quarter turns. */
export const TimerIcon = ({ size, isStill }: TimerIconProps) => (
  <span
    className={styles.clock}
    style={{ width: `calc(${size} * var(--u))` }}
    data-still={isStill || undefined}
    aria-hidden="true"
  >
    <img src={picture('quest/timer_img_anim')} alt="" />
    <img className={styles.hand} src={picture('quest/clock_line')} alt="" />
  </span>
);

/** Counts down to `end`, in milliseconds since 1970 by the backend's clock. */
export const CountdownLabel = ({ end }: { readonly end: number }) => (
  <span className={styles.label} role="timer">
    {useCountdown(end, formatCountdown)}
  </span>
);
