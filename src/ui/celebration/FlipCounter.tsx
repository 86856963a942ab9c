import { type Ref, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import type { SoundName } from '../../registry/contracts/AudioService';
import type { Release } from '../../state/Disposer';
import { delayMilliseconds } from '../../state/waits';
import { drawMotion } from '../motion/drawMotion';
import { prefersReducedMotion } from '../motion/prefersReducedMotion';
import { playSound } from '../playSound';
import styles from './FlipCounter.module.css';

export interface FlipCounterHandle {
  /** Rolls through every number up to `value`; resolves when that one shows. */
  countTo(value: number): Promise<void>;
}

interface FlipCounterProps {
  readonly start: number;
  /** Milliseconds for the whole count, however many numbers it passes. */
  readonly duration?: number;
  /** Played for every number on the way. */
  readonly sounds?: { readonly up: SoundName; readonly down: SoundName };
  readonly className?: string;
  readonly ref?: Ref<FlipCounterHandle>;
}

/** A large number whose digits roll up or down. Writes to the DOM directly, so that no frame renders React. */
export function FlipCounter({ start, duration = 200, sounds, className = '', ref }: FlipCounterProps) {
  const leaving = useRef<HTMLSpanElement>(null);
  const coming = useRef<HTMLSpanElement>(null);
  const resting = useRef(start);
  const stop = useRef<Release>(undefined);
  const largest = useRef(1);

  useLayoutEffect(() => {
    largest.current = largestScale(leaving.current!);
    for (const { current } of [leaving, coming])
      current!.style.scale = String(fittingScale(current!, largest.current));
  }, []);

  useImperativeHandle(ref, () => {
    const write = (element: HTMLSpanElement | null, value: number, shift: number) => {
      if (!element) return;
      const text = String(value);
      if (element.textContent !== text) {
        element.textContent = text;
        element.style.scale = String(fittingScale(element, largest.current));
      }
      element.style.translate = `0 ${shift * 100}%`;
    };
    const rest = (value: number) => {
      resting.current = value;
      write(leaving.current, value, 0);
      write(coming.current, value, 1);
    };
    return {
      async countTo(target) {
        const from = resting.current;
        const steps = Math.abs(target - from);
        const up = target > from ? 1 : -1;
        stop.current?.();
        stop.current = undefined;
        if (steps === 0 || prefersReducedMotion()) return rest(target);
        let heard = -1;
        const mine = drawMotion(duration, (time) => {
          const position = steps * time * (2 - time);
          const done = Math.min(steps - 1, Math.floor(position));
          if (sounds && done > heard) playSound(up > 0 ? sounds.up : sounds.down, 1);
          heard = done;
          write(leaving.current, from + up * done, -up * (position - done));
          write(coming.current, from + up * (done + 1), up * (1 - (position - done)));
        });
        stop.current = mine;
        // Timed by a timeout, since a hidden window draws no frames and the caller would wait for ever.
        await delayMilliseconds(duration + 30);
        if (mine !== stop.current) return;
        mine();
        rest(target);
      },
    };
  }, [duration, sounds]);

  return (
    <div className={`${styles.counter} ${className}`}>
      <span ref={leaving}>{start}</span>
      <span ref={coming} style={{ translate: '0 100%' }} aria-hidden="true">
        {start}
      </span>
    </div>
  );
}

/** A phone with enlarged text enlarges the digits but not the calendar page, so their scale is limited. */
const largestScale = (page: HTMLElement): number =>
  Math.min(1, (1.1 * page.clientHeight) / Number.parseFloat(getComputedStyle(page).fontSize));

/** A single digit fills the page; longer numbers are scaled down. */
const fittingScale = ({ textContent }: HTMLElement, largest: number): number =>
  largest * Math.min(1, 1.75 / textContent.length);
