import type { ReactNode } from 'react';
import { useStages } from './useStages';

interface LaterProps {
  /** Milliseconds. */
  readonly by: number;
  readonly children: ReactNode;
}

/** Comes a moment after the view that it belongs to: no frame has to carry a whole screen. */
export function DelayedRender({ by, children }: LaterProps) {
  return useStages(1, by) === 1 && children;
}
