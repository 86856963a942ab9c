import type { Release } from '../state/Disposer';

const waiting = new Set<() => void>();

function runAll(): void {
  // A task that another one asks for runs in the same frame: first the pen moves, then the ink shows.
  for (const task of waiting) {
    waiting.delete(task);
    try {
      task();
    } catch (error) {
      reportError(error);
    }
  }
}

/** Runs the task once before the next frame is painted, however often it is asked for. */
export function beforeNextFrame(task: () => void): Release {
  if (waiting.size === 0) requestAnimationFrame(runAll);
  waiting.add(task);
  return () => waiting.delete(task);
}
