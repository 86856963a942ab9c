import { useEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { beginMotion, delayed, inNextFrame } from '../../state/waits';

const dueParts = new Set<() => void>();
let isFrameComing = false;

function renderFirstPart(): void {
  const [part] = dueParts;
  if (part) dueParts.delete(part);
  isFrameComing = dueParts.size > 0;
  if (isFrameComing) inNextFrame(renderFirstPart);
  part?.();
}

/** Gives each part a frame of its own: on a slow phone, several are due when the next frame comes. */
function renderInTurn(part: () => void): void {
  dueParts.add(part);
  if (!isFrameComing) inNextFrame(renderFirstPart);
  isFrameComing = true;
}

/**
 * Counts from 0 to `last`, one step every frame or two. A screen that renders its parts by this starts to move at
 * once, as no single frame has to build all of it.
 */
export function useStages(last: number, milliseconds = 60): number {
  const [stage, setStage] = useState(0);
  useEffect(() => {
    if (stage >= last) return;
    const endMotion = beginMotion();
    const render = () => flushSync(() => setStage(stage + 1));
    const cancel = delayed(milliseconds, () => renderInTurn(render));
    return () => {
      cancel();
      dueParts.delete(render);
      endMotion();
    };
  }, [stage, last, milliseconds]);
  return stage;
}
