import { type ReactNode, useEffect, useRef } from 'react';
import styles from './LoadMoreTrigger.module.css';

interface NearEndProps {
  /** Runs as soon as this is nearly scrolled to. Give it a key that changes with what stands above. */
  readonly onReach: () => void;
  readonly children?: ReactNode;
}

/** The end of a list that grows while the player scrolls. */
export function LoadMoreTrigger({ onReach, children }: NearEndProps) {
  const probe = useRef<HTMLElement>(null);
  const latest = useRef(onReach);
  latest.current = onReach;
  useEffect(() => {
    const watcher = new IntersectionObserver((entries) => {
      if (!entries.some(({ isIntersecting }) => isIntersecting)) return;
      watcher.disconnect();
      latest.current();
    });
    watcher.observe(probe.current!);
    return () => watcher.disconnect();
  }, []);
  return (
    <div className={styles.end}>
      <i ref={probe} className={styles.probe} />
      {children}
    </div>
  );
}
