import { type Ref, useImperativeHandle, useRef } from 'react';
import { FitText } from '../frame/FitText';
import { DelayedRender } from '../motion/DelayedRender';
import type { Motion } from '../motion/motions';
import { play, unseen } from '../motion/play';
import { type FramePlayer, FrameSequence } from '../pictures/FrameSequence';
import { playSound } from '../playSound';
import { pluralize } from '../text';
import { FlipCounter, type FlipCounterHandle } from './FlipCounter';
import styles from './StreakPageCounter.module.css';

export interface StreakPageCounterHandle {
  readonly element: HTMLDivElement | null;
  /** Enters from this offset, in screen pixels, tears off a page and counts up; resolves afterwards. */
  show(from: { readonly x: number; readonly y: number }): Promise<void>;
}

interface StreakPageCounterProps {
  readonly before: number;
  readonly after: number;
  readonly label?: string;
  readonly ref: Ref<StreakPageCounterHandle>;
}

const fade: Motion = { frames: [{ opacity: 0 }, { opacity: 1 }], duration: 300 };
const press: Motion = {
  frames: [
    { opacity: 0, scale: '1.1' },
    { opacity: 1, scale: '1.1', offset: 0.4 },
    { opacity: 1, scale: '1' },
  ],
  duration: 500,
};
const sounds = {
  up: 'audio/celebration_streak_count.mp3',
  down: 'audio/give_up_counter.mp3',
} as const;

/** A tear-off calendar that counts the games of a streak. */
export function StreakPageCounter({ before, after, label, ref }: StreakPageCounterProps) {
  const page = useRef<HTMLDivElement>(null);
  const frames = useRef<FramePlayer>(null);
  const number = useRef<HTMLDivElement>(null);
  const counter = useRef<FlipCounterHandle>(null);
  const caption = useRef<HTMLSpanElement>(null);
  const text = label ?? pluralize('Game', after);

  useImperativeHandle(
    ref,
    () => ({
      get element() {
        return page.current;
      },
      async show({ x, y }) {
        playSound('audio/celebration_streak_pops.mp3', 0);
        const arrive: Motion = {
          frames: [
            { opacity: 0, translate: `${x}px ${y}px` },
            { opacity: 1, translate: '0 0' },
          ],
          duration: 200,
        };
        void play(page, arrive);
        void frames.current?.play();
        void play(number, fade, { delay: 300 });
        await play(caption, press, { delay: 600 });
        await counter.current?.countTo(after);
      },
    }),
    [after],
  );

  return (
    <div ref={page} className={styles.page} style={unseen}>
      <FrameSequence ref={frames} name="pagepeel_" duration={200} className={styles.paper} />
      <DelayedRender by={50}>
        <div ref={number} style={unseen}>
          <FlipCounter ref={counter} start={before} sounds={sounds} className={styles.number} />
        </div>
      </DelayedRender>
      <DelayedRender by={100}>
        <span ref={caption} className={styles.label} data-long={text.length > 7 || undefined} style={unseen}>
          <FitText>{text}</FitText>
        </span>
      </DelayedRender>
    </div>
  );
}
