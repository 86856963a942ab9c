import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import { SlowLoading } from '../ui/loading/SlowLoading';
import styles from './PageFallback.module.css';

/** Shown while a page's code is loading. */
export const PageFallback = () => (
  <ScreenBackground className={styles.waiting}>
    <LoadingSpinner />
    <SlowLoading />
  </ScreenBackground>
);
