import type { Release } from './Disposer';

/** Waits that don't end with their owner. For those that do, see `Disposer`. */

export function delayMilliseconds(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

/** Runs the action after a delay. Returns a function that cancels it. */
export function delayed(milliseconds: number, action: () => void): Release {
  const timer = setTimeout(action, milliseconds);
  return () => clearTimeout(timer);
}

/** Returns the result of the work, or undefined after this time. The work itself goes on. */
export function inTime<Result>(milliseconds: number, work: Promise<Result>): Promise<Result | undefined> {
  let stop: Release;
  const late = new Promise<undefined>((resolve) => {
    stop = delayed(milliseconds, () => resolve(undefined));
  });
  return Promise.race([work, late]).finally(() => stop());
}

/** Browsers stop frames in a hidden window. After this time the action runs without one. */
const frameTimeout = 100;

/**
 * Runs the action right before the next frame is painted, so that its changes show in that frame. Returns a function
 * that cancels it.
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

/** Runs the action before the first frame after a delay. Returns a function that cancels it. */
export function inFrameAfter(milliseconds: number, action: () => void): Release {
  let cancel = delayed(milliseconds, () => {
    cancel = inNextFrame(action);
  });
  return () => cancel();
}

const ownFrames = new Set<() => void>();
let cancelOwnFrame: Release | undefined;

function runNextOwnFrame(): void {
  const [action] = ownFrames;
  if (!action) return;
  ownFrames.delete(action);
  if (ownFrames.size > 0) cancelOwnFrame = inNextFrame(runNextOwnFrame);
  action();
}

/**
 * Runs the action right before a frame is painted, but only one such action before each: on a slow phone, several are
 * due when the next frame comes. Returns a function that cancels it.
 */
export function inOwnFrame(action: () => void): Release {
  if (ownFrames.size === 0) cancelOwnFrame = inNextFrame(runNextOwnFrame);
  ownFrames.add(action);
  return () => {
    // The next action asks for a frame again.
    if (ownFrames.delete(action) && ownFrames.size === 0) cancelOwnFrame?.();
  };
}

export function nextFrame(): Promise<void> {
  return new Promise((resolve) => void inNextFrame(resolve));
}

/** Resolves when all earlier changes are on the screen. For work that needs a frame of its own. */
export async function nextPaint(): Promise<void> {
  await nextFrame();
  await delayMilliseconds(0);
}

const tasks = new Set<() => void>();

function runTasks(): void {
  // Tasks that are added by a running task run in the same frame: first the pen moves, then the ink shows.
  for (const task of tasks) {
    tasks.delete(task);
    try {
      task();
    } catch (error) {
      reportError(error);
    }
  }
}

/**
 * Runs the task before the next frame is painted, only once even if it is requested several times. Returns a function
 * that cancels it.
 */
export function oncePerFrame(task: () => void): Release {
  if (tasks.size === 0) requestAnimationFrame(runTasks);
  tasks.add(task);
  return () => tasks.delete(task);
}

/** Resolves after this time even if the browser is never idle. */
const idleTimeout = 500;
const idleFallbackDelay = 20;

/** Resolves when the browser is idle. */
function whenIdle(): Promise<void> {
  return new Promise((resolve) => {
    if (typeof requestIdleCallback === 'function') {
      requestIdleCallback(() => resolve(), { timeout: idleTimeout });
    } else setTimeout(resolve, idleFallbackDelay);
  });
}

const maxMotion = 10_000;
/** An animation that starts within this time counts as running. */
const startTolerance = 100;
const reported = new Set<Promise<void>>();

/**
 * Reports that something moves frame by frame or that a screen is being built, so that `whenStill` waits for it.
 * Returns a function that reports the end. CSS animations and transitions needn't be reported: the browser knows
 * them.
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

/**
 * Ignores endless animations, which are decoration, and steady ones such as a clock, which are marked with
 * `data-steady`.
 */
function isMoving({ playState, currentTime, effect }: Animation): boolean {
  if ((effect as KeyframeEffect | null)?.target?.closest('[data-steady]')) return false;
  const { delay = 0, endTime } = effect?.getComputedTiming() ?? {};
  return (
    playState === 'running' && Number(currentTime) >= delay - startTolerance && Number(endTime) <= maxMotion
  );
}

function motions(): Promise<unknown>[] {
  const animations = typeof document === 'undefined' ? [] : document.getAnimations().filter(isMoving);
  return [...reported, ...animations.map(({ finished }) => finished)];
}

/**
 * Resolves when nothing moves and the browser is idle, but after `latest` milliseconds at most. For less urgent work.
 */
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
