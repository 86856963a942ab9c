import { type Ref, useImperativeHandle, useRef } from 'react';
import { play } from '../motion/play';
import styles from './FrameSequence.module.css';
import { picture, type SequenceName } from './picture';
import { sequences } from './pictureSets';

export interface FramePlayer {
  /** Plays from the first to the last frame and resolves then. Another call starts over. */
  play(): Promise<void>;
}

interface FrameSequenceProps {
  readonly name: SequenceName;
  /** Milliseconds for the whole sequence. */
  readonly duration: number;
  /** The URL of the frames, if it isn't that of their drawing. */
  readonly source?: string;
  /** Paints all frames in this colour. */
  readonly tint?: string;
  readonly ref?: Ref<FramePlayer>;
  /** Has to set the size, in a frame's aspect ratio. */
  readonly className?: string;
}

/** Plays an animation whose frames lie side by side in one image, which moves on frame by frame. */
export function FrameSequence({
  name,
  duration,
  source = picture(`films/${name}`),
  tint,
  ref,
  className = '',
}: FrameSequenceProps) {
  const strip = useRef<HTMLElement>(null);
  const { frames } = sequences[name];

  const isTinted = tint !== undefined;
  useImperativeHandle(
    ref,
    () => ({
      play: () =>
        play(strip, {
          // Safari's engine leaves a wide element that moves partly unmasked.
          frames: isTinted
            ? [{ maskPosition: '0 0' }, { maskPosition: '100% 0' }]
            : [{ translate: '0 0' }, { translate: `${100 / frames - 100}% 0` }],
          duration,
          easing: `steps(${frames}, jump-none)`,
        }),
    }),
    [duration, frames, isTinted],
  );

  const width = `${100 * frames}%`;
  return (
    <div className={`${styles.window} ${className}`} aria-hidden="true">
      {isTinted ? (
        <span
          ref={strip}
          style={{ background: tint, maskImage: `url("${source}")`, maskSize: `${width} 100%` }}
        />
      ) : (
        <img ref={strip as Ref<HTMLImageElement>} src={source} alt="" style={{ width }} />
      )}
    </div>
  );
}
