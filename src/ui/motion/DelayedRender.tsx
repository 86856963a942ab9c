import { type ReactNode, useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { beginMotion, delayed, inOwnFrame } from '../../state/waits';

interface DelayedRenderProps {
  /** Milliseconds. */
  readonly by: number;
  readonly children: ReactNode;
}

/** Renders its children a moment later than the rest of the view, so that a whole screen isn't built in one frame. */
export function DelayedRender({ by, children }: DelayedRenderProps) {
  const [isDue, setDue] = useState(false);
  useEffect(() => {
    const endMotion = beginMotion();
    let cancel = delayed(by, () => {
      cancel = inOwnFrame(() => {
        flushSync(() => setDue(true));
        endMotion();
      });
    });
    return () => {
      cancel();
      endMotion();
    };
  }, [by]);
  return isDue && children;
}
