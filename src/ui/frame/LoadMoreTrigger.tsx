import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import styles from './LoadMoreTrigger.module.css';

interface LoadMoreTriggerProps {
  /**
   * Called once, when the player has nearly scrolled here. Needs a `key` that changes with the list above, or it
   * never fires again.
   */
  readonly onReach: () => void;
  readonly children?: ReactNode;
}

/** The end of a list that loads more while the player scrolls. */
export function LoadMoreTrigger({ onReach, children }: LoadMoreTriggerProps) {
  const probe = useRef<HTMLElement>(null);
  const reach = useEffectEvent(onReach);
  useEffect(() => {
    const watcher = new IntersectionObserver((entries) => {
      if (!entries.some(({ isIntersecting }) => isIntersecting)) return;
      watcher.disconnect();
      reach();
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
