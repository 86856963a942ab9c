import { useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { inFrameAfter } from './nextFrame';

/**
 * Counts from 0 to `last`, one frame or a little more for each. A screen that is built in stages starts to move
 * at once, and no frame has to carry all of it.
 */
export function useStages(last: number, milliseconds = 60): number {
  const [stage, setStage] = useState(0);
  useEffect(() => {
    if (stage >= last) return;
    return inFrameAfter(milliseconds, () => flushSync(() => setStage(stage + 1)));
  }, [stage, last, milliseconds]);
  return stage;
}
