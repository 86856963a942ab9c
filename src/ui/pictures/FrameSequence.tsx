import {
  type CSSProperties,
  type Ref,
  useCallback,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { delayMilliseconds } from '../delay';
import { prefersCalm } from '../motion/calm';
import { useStages } from '../motion/useStages';
import styles from './FrameSequence.module.css';
import { pictureFrames, type SequenceName } from './picture';

export interface FramePlayer {
  /** Runs from the first frame to the last, and resolves there. Playing again starts over. */
  play(): Promise<void>;
  /** Shows one frame, the first unless told otherwise. */
  rest(index?: number): void;
}

interface FrameSequenceProps {
  readonly name: SequenceName;
  /** Milliseconds for the whole sequence. */
  readonly duration: number;
  /** Paints every frame in this one colour. */
  readonly tint?: string;
  /** The frame on which the sequence rests before it is played. */
  readonly start?: number;
  readonly ref?: Ref<FramePlayer>;
  readonly className?: string;
  readonly style?: CSSProperties;
}

const batch = 4;

/** A short film of pictures. All frames lie on each other and one shows, so that none has to be fetched while it runs. */
export function FrameSequence({
  name,
  duration,
  tint,
  start = 0,
  ref,
  className = '',
  style,
}: FrameSequenceProps) {
  const stack = useRef<HTMLDivElement>(null);
  const run = useRef(0);
  const [frames] = useState(() => pictureFrames(name));
  // A screen often comes up with several sequences: all of their pictures at once would hold it up.
  const batches = useStages(Math.ceil(frames.length / batch) - 1, 30) + 1;
  const wanted = useRef(start);
  const show = useCallback((index: number) => {
    wanted.current = index;
    const here = stack.current?.children ?? [];
    const shown = Math.min(index, here.length - 1);
    for (let at = 0; at < here.length; at++) here[at]!.classList.toggle(styles.shown!, at === shown);
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the frame may be among those that have come
  useLayoutEffect(() => show(wanted.current), [batches, show]);

  useImperativeHandle(ref, () => {
    const rest = (index = 0) => {
      run.current++;
      show(index);
    };
    const play = async () => {
      const last = frames.length - 1;
      rest(prefersCalm() ? last : 0);
      if (prefersCalm()) return;
      const mine = run.current;
      const begin = performance.now();
      const step = (now: number) => {
        if (run.current !== mine) return;
        const share = Math.min(1, Math.max(0, now - begin) / duration);
        show(Math.round(share * last));
        if (share < 1) requestAnimationFrame(step);
      };
      requestAnimationFrame(step);
      // Frames stand still in a hidden window; whoever waits must not.
      await delayMilliseconds(duration);
      if (run.current === mine) show(last);
    };
    return { play, rest };
  }, [duration, frames, show]);

  return (
    <div ref={stack} className={`${styles.stack} ${className}`} style={style} aria-hidden="true">
      {frames.slice(0, Math.max(batches * batch, start + 1)).map((address, index) => {
        const shown = index === start ? styles.shown : '';
        return tint ? (
          <span
            key={address}
            className={`${styles.tinted} ${shown}`}
            style={{ background: tint, maskImage: `url("${address}")` }}
          />
        ) : (
          <img key={address} className={shown} src={address} alt="" draggable={false} />
        );
      })}
    </div>
  );
}
