import styles from './CountdownLabel.module.css';
import { formatCountdown } from './formatCountdown';
import { picture } from './pictures/picture';
import { useCountdown } from './useCountdown';

/** A small clock whose hand moves on by quarters. */
export const TimerIcon = ({ size }: { readonly size: number }) => (
  <span className={styles.clock} style={{ width: `calc(${size} * var(--u))` }} aria-hidden="true">
    <img src={picture('quest/timer_img_anim')} alt="" />
    <img className={styles.hand} src={picture('quest/clock_line')} alt="" />
  </span>
);

/** The time left until `end`, in milliseconds since 1970 as the server counts them. */
export const CountdownLabel = ({ end }: { readonly end: number }) => (
  <span className={styles.label} role="timer">
    {useCountdown(end, formatCountdown)}
  </span>
);
