import type { ReactNode } from 'react';
import { useStages } from './useStages';

interface DelayedRenderProps {
  /** Milliseconds. */
  readonly by: number;
  readonly children: ReactNode;
}

/** Renders its children a moment later than the rest of the view, so that a whole screen isn't built in one frame. */
export function DelayedRender({ by, children }: DelayedRenderProps) {
  return useStages(1, by) === 1 && children;
}
