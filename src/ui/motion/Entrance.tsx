import {
  type CSSProperties,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from 'react';
import { delayed } from '../../state/waits';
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
  /** Called when the motion begins, after the delay. */
  readonly onStart?: () => void;
  readonly onComplete?: () => void;
}

/** Plays a motion once, when first shown. */
export function Entrance({ children, className, style, ...arrival }: Arrival) {
  const element = useRef<HTMLDivElement>(null);
  const start = useEffectEvent(() => arrival.onStart && delayed(arrival.delay, arrival.onStart));
  const arrive = useEffectEvent(() => play(element.current, arrival.motion, arrival));
  const complete = useEffectEvent(() => arrival.onComplete?.());

  useLayoutEffect(() => {
    let here = true;
    void arrive().then(() => here && complete());
    return () => {
      here = false;
    };
  }, []);
  useEffect(() => start(), []);

  return (
    <div ref={element} className={className} style={style}>
      {children}
    </div>
  );
}
