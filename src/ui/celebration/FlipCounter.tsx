import { type Ref, useImperativeHandle, useRef } from 'react';
import type { SoundName } from '../../registry/contracts/AudioService';
import type { Release } from '../../state/Disposer';
import { delayMilliseconds } from '../../state/waits';
import { prefersCalm } from '../motion/calm';
import { drawMotion } from '../motion/drawMotion';
import { playSound } from '../playSound';
import styles from './FlipCounter.module.css';

export interface FlipCounterHandle {
  /** Rolls number by number; resolves when the last one stands. */
  countTo(value: number): Promise<void>;
}

interface FlipCounterProps {
  readonly start: number;
  /** Milliseconds for the whole count, however far it goes. */
  readonly duration?: number;
  /** For every new number. */
  readonly sounds?: { readonly up: SoundName; readonly down: SoundName };
  readonly className?: string;
  readonly ref?: Ref<FlipCounterHandle>;
}

/** A large number whose digits roll up or down. It moves its two numbers by itself, without a render. */
export function FlipCounter({ start, duration = 200, sounds, className = '', ref }: FlipCounterProps) {
  const leaving = useRef<HTMLSpanElement>(null);
  const coming = useRef<HTMLSpanElement>(null);
  const resting = useRef(start);
  const stop = useRef<Release>(undefined);

  useImperativeHandle(ref, () => {
    const write = (element: HTMLSpanElement | null, value: number, shift: number) => {
      if (!element) return;
      const text = String(value);
      if (element.textContent !== text) {
        element.textContent = text;
        element.style.scale = String(fittingScale(text));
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
        if (steps === 0 || prefersCalm()) return rest(target);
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
        // Frames stand still in a hidden window; whoever waits must not.
        await delayMilliseconds(duration + 30);
        if (mine !== stop.current) return;
        mine();
        rest(target);
      },
    };
  }, [duration, sounds]);

  const style = { scale: fittingScale(String(start)) };
  return (
    <div className={`${styles.counter} ${className}`}>
      <span ref={leaving} style={style}>
        {start}
      </span>
      <span ref={coming} style={{ ...style, translate: '0 100%' }} aria-hidden="true">
        {start}
      </span>
    </div>
  );
}

/** One digit fills the page; more of them share it. */
const fittingScale = (text: string): number => Math.min(1, 1.75 / text.length);
