import type { Release } from '../../state/Disposer';
import { beginMotion } from '../../state/waits';

/** For what no animation can show: draws each frame of a motion, from 0 to 1. Returns a function to end it early. */
export function drawMotion(milliseconds: number, draw: (part: number) => void): Release {
  const endMotion = beginMotion();
  const start = performance.now();
  let frame = requestAnimationFrame(function next(now) {
    const part = Math.min(1, Math.max(0, now - start) / milliseconds);
    draw(part);
    if (part < 1) frame = requestAnimationFrame(next);
    else endMotion();
  });
  return () => {
    cancelAnimationFrame(frame);
    endMotion();
  };
}
