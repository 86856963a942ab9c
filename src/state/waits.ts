import type { Release } from './Disposer';

/** Every way to wait that is not tied to a holder's life; for those see `Disposer`. */

export function delayMilliseconds(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

/** Runs the action later; returns a function to call it off. */
export function delayed(milliseconds: number, action: () => void): Release {
  const timer = setTimeout(action, milliseconds);
  return () => clearTimeout(timer);
}

/** Frames stand still in a hidden window; the game must not. */
const frameTimeout = 100;

/**
 * Runs the action right before the next frame is painted: what it changes is worked out and shown in one go,
 * with no waiting in between. Returns a function to call it off.
 */
export function inNextFrame(action: () => void): Release {
  const run = () => {
    cancel();
    action();
  };
  const hasFrames = typeof requestAnimationFrame === 'function';
  const frame = hasFrames ? requestAnimationFrame(run) : 0;
  const timer = setTimeout(run, hasFrames ? frameTimeout : 0);
  const cancel = () => {
    if (hasFrames) cancelAnimationFrame(frame);
    clearTimeout(timer);
  };
  return cancel;
}

/** The same after a while. */
export function inFrameAfter(milliseconds: number, action: () => void): Release {
  let cancel = delayed(milliseconds, () => {
    cancel = inNextFrame(action);
  });
  return () => cancel();
}

export function nextFrame(): Promise<void> {
  return new Promise((resolve) => void inNextFrame(resolve));
}

/** When all that has changed by now is on the screen: for work that needs a frame of its own. */
export async function nextPaint(): Promise<void> {
  await nextFrame();
  await delayMilliseconds(0);
}

const tasks = new Set<() => void>();

function runTasks(): void {
  // A task that another one asks for runs in the same frame: first the pen moves, then the ink shows.
  for (const task of tasks) {
    tasks.delete(task);
    try {
      task();
    } catch (error) {
      reportError(error);
    }
  }
}

/** Runs the task once before the next frame is painted, however often it is asked for. */
export function oncePerFrame(task: () => void): Release {
  if (tasks.size === 0) requestAnimationFrame(runTasks);
  tasks.add(task);
  return () => tasks.delete(task);
}

/** Nobody is kept waiting for a moment that never comes. */
const idleTimeout = 500;
const aFrame = 20;

/** When the game has nothing else to do. */
export function whenIdle(): Promise<void> {
  return new Promise((resolve) => {
    if (typeof requestIdleCallback === 'function') {
      requestIdleCallback(() => resolve(), { timeout: idleTimeout });
    } else setTimeout(resolve, aFrame);
  });
}

const maxMotion = 10_000;
/** What begins to move this soon counts as moving. */
const soon = 100;
const reported = new Set<Promise<void>>();

/**
 * Something begins to move frame by frame, or a screen to be built. Returns a function to say that it has ended.
 * Animations and transitions needn't be reported: the browser knows them.
 */
export function beginMotion(): Release {
  let end = () => {};
  const motion = new Promise<void>((resolve) => {
    end = resolve;
  });
  const timer = setTimeout(end, maxMotion);
  reported.add(motion);
  void motion.then(() => {
    clearTimeout(timer);
    reported.delete(motion);
  });
  return end;
}

/** Endless ones are decoration, and so is what glides all the time, such as a clock: it says so by `data-steady`. */
function isMoving({ playState, currentTime, effect }: Animation): boolean {
  if ((effect as KeyframeEffect | null)?.target?.closest('[data-steady]')) return false;
  const { delay = 0, endTime } = effect?.getComputedTiming() ?? {};
  return playState === 'running' && Number(currentTime) >= delay - soon && Number(endTime) <= maxMotion;
}

function motions(): Promise<unknown>[] {
  const animations = typeof document === 'undefined' ? [] : document.getAnimations().filter(isMoving);
  return [...reported, ...animations.map(({ finished }) => finished)];
}

/** For less urgent work: when nothing moves and nothing else is to be done, but no later than told. */
export async function whenStill(latest = 2000): Promise<void> {
  const limit = performance.now() + latest;
  for (;;) {
    await whenIdle();
    const left = limit - performance.now();
    const moving = left > 0 ? motions() : [];
    if (moving.length === 0) return;
    await Promise.race([Promise.allSettled(moving), delayMilliseconds(left)]);
  }
}
