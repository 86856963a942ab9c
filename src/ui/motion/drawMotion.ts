import type { Release } from '../../state/Disposer';
import { beginMotion } from '../../state/waits';

/**
 * For motions that a CSS animation can't show: calls `draw` in each frame with the progress from 0 to 1. Returns a
 * function that ends it early.
 */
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
