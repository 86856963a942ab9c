import { type CSSProperties, type ReactNode, useEffect, useLayoutEffect, useRef } from 'react';
import type { Motion } from './motions';
import { play } from './play';

export interface EntranceProps {
  readonly children: ReactNode;
  readonly className?: string;
  readonly style?: CSSProperties;
}

interface Arrival extends EntranceProps {
  readonly motion: Motion;
  readonly delay: number;
  readonly duration?: number;
  /** Called when first shown, before the delay has passed. */
  readonly onStart?: () => void;
  readonly onComplete?: () => void;
}

/** Plays a motion once, when first shown. */
export function Entrance({ children, className, style, ...arrival }: Arrival) {
  const element = useRef<HTMLDivElement>(null);
  const first = useRef(arrival);
  const latest = useRef(arrival);
  latest.current = arrival;

  useLayoutEffect(() => {
    const { motion, delay, duration } = first.current;
    let here = true;
    void play(element.current, motion, { delay, duration }).then(() => {
      if (here) latest.current.onComplete?.();
    });
    return () => {
      here = false;
    };
  }, []);
  useEffect(() => first.current.onStart?.(), []);

  return (
    <div ref={element} className={className} style={style}>
      {children}
    </div>
  );
}
