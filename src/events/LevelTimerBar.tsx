import type { CSSProperties } from 'react';
import { useStream } from '../state/useBloc';
import type { EventGuess } from './EventGuess';
import { lastSeconds } from './EventPageHeader';
import styles from './LevelTimerBar.module.css';

export function LevelTimerBar({ guess }: { readonly guess: EventGuess }) {
  const { values } = guess.timer;
  const { seconds, isRunning } = useStream(values, values.value);
  // The bar moves smoothly to the end of the current second.
  const left = (isRunning ? Math.max(0, seconds - 1) : seconds) / guess.level.timeout;
  return (
    <div className={styles.bar} data-last={seconds <= lastSeconds || undefined}>
      <i
        style={{ '--left': Math.min(1, left) } as CSSProperties}
        data-running={isRunning || undefined}
        data-steady
      />
    </div>
  );
}
