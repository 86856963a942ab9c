import { type ReactNode, useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { beginMotion, delayed, inOwnFrame, nextFrame } from '../../state/waits';

interface DelayedRenderProps {
  /** Milliseconds. */
  readonly by: number;
  readonly children: ReactNode;
}

const missing = new Set<symbol>();

/**
 * Resolves when all delayed parts are there, which takes longer on a slow phone. A scene has to wait for this before it
 * comes to them, since steps without an element are skipped.
 */
export async function partsRendered(): Promise<void> {
  while (missing.size > 0) await nextFrame();
}

/** Renders its children a moment later than the rest of the view, so that a whole screen isn't built in one frame. */
export function DelayedRender({ by, children }: DelayedRenderProps) {
  const [isDue, setDue] = useState(false);
  useEffect(() => {
    const part = Symbol();
    missing.add(part);
    const endMotion = beginMotion();
    const finish = () => {
      missing.delete(part);
      endMotion();
    };
    let cancel = delayed(by, () => {
      cancel = inOwnFrame(() => {
        flushSync(() => setDue(true));
        finish();
      });
    });
    return () => {
      cancel();
      finish();
    };
  }, [by]);
  return isDue && children;
}
