import { useEffect, useState } from 'react';
import { ScreenBackground } from '../ui/frame/ScreenBackground';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import styles from './PageFallback.module.css';

/** Stands in while a page's code arrives; the spinner shows only when that takes long. */
export function PageFallback() {
  const [late, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), 400);
    return () => clearTimeout(timer);
  }, []);
  return <ScreenBackground className={styles.waiting}>{late && <LoadingSpinner />}</ScreenBackground>;
}
