import type { RefObject } from 'react';
import { delayMilliseconds } from '../../state/waits';
import type { Motion } from './motions';
import { prefersReducedMotion } from './prefersReducedMotion';

export type Target = Element | null | undefined | RefObject<Element | null>;

export interface PlayOptions {
  readonly duration?: number;
  readonly delay?: number;
}

const timingKeys = new Set(['offset', 'easing', 'composite']);

/** The style of what waits for a motion that lets it appear. Fingers, keys and screen readers don't find it yet. */
export const unseen = { opacity: 0, visibility: 'hidden' } as const;

export function elementOf(target: Target): HTMLElement | undefined {
  const element = target && 'current' in target ? target.current : target;
  return element?.isConnected ? (element as HTMLElement) : undefined;
}

/**
 * Plays a motion and resolves when it has ended, at once if there is no such element. The element stays in the
 * motion's final state.
 */
export async function play(target: Target, motion: Motion, options: PlayOptions = {}): Promise<void> {
  const element = elementOf(target);
  if (!element) return;
  const delay = options.delay ?? 0;
  const calm = prefersReducedMotion();
  const frames = calm ? onlyFades(motion.frames) : motion.frames;
  const duration = calm ? (frames.length ? 200 : 0) : (options.duration ?? motion.duration);

  Object.assign(element.style, propertiesOf(motion.frames.at(-1)));
  hideWhileUnseen(element, motion.frames, delay, duration);
  const animation = element.animate([...frames], {
    duration,
    delay,
    easing: calm ? 'linear' : motion.easing,
    fill: 'backwards',
  });
  // Animations stand still in a hidden window, and the caller would wait for ever without the timeout.
  await Promise.race([animation.finished.catch(() => {}), delayMilliseconds(delay + duration + 100)]);
}

/**
 * Lets fingers, keys and screen readers find the element only while it can be seen. An animation of its own, since
 * browsers can't leave one that changes the visibility to the graphics card.
 */
function hideWhileUnseen(
  element: HTMLElement,
  frames: readonly Keyframe[],
  delay: number,
  duration: number,
): void {
  const [first, last] = [frames[0]?.opacity, frames.at(-1)?.opacity];
  if (first === undefined || last === undefined) return;
  const leaves = Number(first) > 0 && Number(last) === 0;
  element.style.visibility = leaves ? 'hidden' : '';
  const change = leaves ? delay + duration : delay;
  if (change === 0 || (!leaves && Number(first) > 0)) return;
  const before = leaves ? 'inherit' : 'hidden';
  element.animate({ visibility: [before, before] }, { delay: change, fill: 'backwards' });
}

/** Puts the element into the motion's first or last state, without an animation. */
export function placeAt(target: Target, motion: Motion, end: 'start' | 'end'): void {
  const element = elementOf(target);
  if (element) Object.assign(element.style, propertiesOf(motion.frames.at(end === 'start' ? 0 : -1)));
}

export function propertiesOf(frame: Keyframe | undefined): Record<string, string> {
  const entries = Object.entries(frame ?? {}).filter(([key]) => !timingKeys.has(key));
  return Object.fromEntries(entries.map(([key, value]) => [key, String(value)]));
}

function onlyFades(frames: readonly Keyframe[]): Keyframe[] {
  return frames.flatMap(({ opacity, offset }) => (opacity === undefined ? [] : [{ opacity, offset }]));
}
