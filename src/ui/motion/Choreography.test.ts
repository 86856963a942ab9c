import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { delayMilliseconds } from '../../state/waits';
import { Choreography } from './Choreography';
import { motions } from './motions';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('steps run one after the other, and missing elements are skipped', async () => {
  const seen: string[] = [];
  const scene = new Choreography();
  const done = scene.run(async () => {
    await scene.play(null, motions.pop);
    seen.push('title');
    await scene.stagger(['a', 'b', 'c'], 100, (item) => void seen.push(item));
    await scene.wait(50);
    seen.push('end');
  });
  await vi.advanceTimersByTimeAsync(199);
  expect(seen).toEqual(['title', 'a', 'b']);
  await vi.advanceTimersByTimeAsync(51);
  expect(seen).toEqual(['title', 'a', 'b', 'c', 'end']);
  expect(await done).toBe(true);
});

test('closing ends the scene at once, and no later step runs', async () => {
  const seen: string[] = [];
  const scene = new Choreography();
  const done = scene.run(async () => {
    await scene.wait(1000);
    seen.push('too late');
  });
  scene.close();
  expect(await done).toBe(false);
  await vi.advanceTimersByTimeAsync(2000);
  expect(seen).toEqual([]);
  expect(await scene.run(async () => void seen.push('again'))).toBe(false);
  expect(seen).toEqual([]);
});

test('a scene stands still while the player does not see it', async () => {
  const seen: string[] = [];
  const scene = new Choreography(() => delayMilliseconds(5000));
  void scene.run(async () => {
    await scene.wait(1000);
    seen.push('coins');
  });
  await vi.advanceTimersByTimeAsync(5999);
  expect(seen).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  expect(seen).toEqual(['coins']);
});

test('a tap skips the pauses up to the next call of hurryOnTap', async () => {
  const phone = new EventTarget();
  vi.stubGlobal('window', phone);
  const seen: string[] = [];
  const scene = new Choreography();
  void scene.run(async () => {
    for (const sight of ['token', 'box']) {
      scene.hurryOnTap();
      seen.push(sight);
      if (sight === 'token') await scene.motion(new Promise(() => {}));
      await scene.wait(1000);
      await scene.wait(1000);
    }
    seen.push('end');
  });
  await vi.advanceTimersByTimeAsync(10);
  phone.dispatchEvent(new Event('pointerdown'));
  await vi.advanceTimersByTimeAsync(1999);
  expect(seen).toEqual(['token', 'box']);
  await vi.advanceTimersByTimeAsync(1);
  expect(seen).toEqual(['token', 'box', 'end']);
  vi.unstubAllGlobals();
});
