import { useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { beginMotion, inFrameAfter } from '../../state/waits';

/**
 * Counts from 0 to `last`, one step every frame or two. A screen that renders its parts by this starts to move at
 * once, as no single frame has to build all of it.
 */
export function useStages(last: number, milliseconds = 60): number {
  const [stage, setStage] = useState(0);
  useEffect(() => {
    if (stage >= last) return;
    const endMotion = beginMotion();
    const cancel = inFrameAfter(milliseconds, () => flushSync(() => setStage(stage + 1)));
    return () => {
      cancel();
      endMotion();
    };
  }, [stage, last, milliseconds]);
  return stage;
}
