import { useEffect, useState } from 'react';

/**
 * Counts from 0 to `last`, one frame or a little more for each. A screen that is built in stages starts to move
 * at once, and no frame has to carry all of it.
 */
export function useStages(last: number, milliseconds = 60): number {
  const [stage, setStage] = useState(0);
  useEffect(() => {
    if (stage >= last) return;
    const timer = setTimeout(() => setStage(stage + 1), milliseconds);
    return () => clearTimeout(timer);
  }, [stage, last, milliseconds]);
  return stage;
}
