import { delayed } from '../delay';

/** Frames stand still in a hidden window; the game must not. */
const longestWait = 100;

/**
 * Runs the action right before the next frame is painted: what it changes is worked out and shown in one go,
 * with no waiting in between. Answers how to call it off.
 */
export function inNextFrame(action: () => void): () => void {
  const run = () => {
    cancel();
    action();
  };
  const frame = requestAnimationFrame(run);
  const timer = setTimeout(run, longestWait);
  const cancel = () => {
    cancelAnimationFrame(frame);
    clearTimeout(timer);
  };
  return cancel;
}

/** The same after a while. */
export function inFrameAfter(milliseconds: number, action: () => void): () => void {
  let cancel = delayed(milliseconds, () => {
    cancel = inNextFrame(action);
  });
  return () => cancel();
}

export function nextFrame(): Promise<void> {
  return new Promise((resolve) => void inNextFrame(resolve));
}
