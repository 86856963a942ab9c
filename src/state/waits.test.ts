import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { beginMotion, inOwnFrame, inTime, whenStill } from './waits';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('actions that each need a whole frame never share one', () => {
  const done: string[] = [];
  inOwnFrame(() => done.push('closed'))();
  const [, cancel] = ['card', 'left', 'prize'].map((part) => inOwnFrame(() => done.push(part)));
  cancel!();
  vi.advanceTimersByTime(0);
  expect(done).toEqual(['card']);
  vi.advanceTimersToNextTimer();
  expect(done).toEqual(['card', 'prize']);
});

test('less urgent work waits until the last animation has ended, but not forever', async () => {
  const done: string[] = [];
  const note = (name: string, latest?: number) => void whenStill(latest).then(() => done.push(name));
  const [slide, flight] = [beginMotion(), beginMotion()];
  note('patient', 5000);
  note('impatient', 1000);
  await vi.advanceTimersByTimeAsync(500);
  slide();
  slide();
  await vi.advanceTimersByTimeAsync(1000);
  expect(done).toEqual(['impatient']);
  flight();
  // The scene's next step starts at once.
  const next = beginMotion();
  await vi.advanceTimersByTimeAsync(500);
  expect(done).toEqual(['impatient']);
  next();
  await vi.advanceTimersByTimeAsync(100);
  expect(done).toEqual(['impatient', 'patient']);
});

test('a motion that never reports its end only delays work for a limited time', async () => {
  beginMotion();
  const done = vi.fn();
  void whenStill(60_000).then(done);
  await vi.advanceTimersByTimeAsync(11_000);
  expect(done).toHaveBeenCalled();
});

test('the browser’s own animations count without being reported, except endless ones', async () => {
  let land = () => {};
  const animation = (endTime: number, finished: Promise<void>) => ({
    playState: 'running',
    currentTime: 0,
    effect: { getComputedTiming: () => ({ delay: 0, endTime }) },
    finished,
  });
  const twinkle = animation(Number.POSITIVE_INFINITY, new Promise(() => {}));
  const flight = animation(300, new Promise<void>((resolve) => (land = resolve)));
  const running = [twinkle, flight];
  vi.stubGlobal('document', { getAnimations: () => running });
  const done = vi.fn();
  void whenStill().then(done);
  await vi.advanceTimersByTimeAsync(300);
  expect(done).not.toHaveBeenCalled();
  running.pop();
  land();
  await vi.advanceTimersByTimeAsync(100);
  expect(done).toHaveBeenCalled();
  vi.unstubAllGlobals();
});

test('a result that comes too late is replaced by undefined, and a failure stays one', async () => {
  const after = (milliseconds: number) =>
    new Promise<string>((resolve) => setTimeout(() => resolve('here'), milliseconds));
  const results = Promise.all([inTime(100, after(50)), inTime(100, after(150))]);
  await vi.advanceTimersByTimeAsync(150);
  expect(await results).toEqual(['here', undefined]);
  await expect(inTime(100, Promise.reject(new Error('refused')))).rejects.toThrow('refused');
  expect(vi.getTimerCount()).toBe(0);
});
