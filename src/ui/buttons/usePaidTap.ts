import { useRef } from 'react';

/** Milliseconds. A second tap within this time is ignored, so that nobody pays twice by accident. */
const doubleTap = 600;

/** Returns the action of a button that costs something at every tap. */
export function usePaidTap(pay: () => void): () => void {
  const paidAt = useRef(Number.NEGATIVE_INFINITY);
  return () => {
    if (performance.now() - paidAt.current < doubleTap) return;
    paidAt.current = performance.now();
    pay();
  };
}
