import { useTimePassed } from '../state/useTimePassed';
import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import { SlowLoading } from '../ui/loading/SlowLoading';
import styles from './PageFallback.module.css';

/** Milliseconds until the spinner appears. */
const spinnerDelay = 400;

/** Shown while a page's code is loading. */
export function PageFallback() {
  const isLate = useTimePassed(spinnerDelay);
  return (
    <ScreenBackground className={styles.waiting}>
      {isLate && <LoadingSpinner />}
      <SlowLoading />
    </ScreenBackground>
  );
}
