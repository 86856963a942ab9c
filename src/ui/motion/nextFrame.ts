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
  const hasFrames = typeof requestAnimationFrame === 'function';
  const frame = hasFrames ? requestAnimationFrame(run) : 0;
  const timer = setTimeout(run, hasFrames ? longestWait : 0);
  const cancel = () => {
    if (hasFrames) cancelAnimationFrame(frame);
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
