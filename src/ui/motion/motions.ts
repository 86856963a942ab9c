/** An entrance or exit: keyframes that end in the element's final state. */
export interface Motion {
  readonly frames: readonly Keyframe[];
  readonly duration: number;
  readonly easing?: string;
}

const pop = 'cubic-bezier(0.34, 1.56, 0.64, 1)';
const settle = 'cubic-bezier(0.22, 1, 0.36, 1)';

export const motions = {
  fade: { frames: [{ opacity: 0 }, { opacity: 1 }], duration: 300 },
  fadeOut: { frames: [{ opacity: 1 }, { opacity: 0 }], duration: 300 },
  /** Grows from nothing at an even pace. */
  grow: {
    frames: [
      { scale: '0', opacity: 0 },
      { scale: '1', opacity: 1 },
    ],
    duration: 300,
  },
  /** Grows from nothing, a little beyond its size, and settles. */
  pop: {
    frames: [
      { scale: '0', opacity: 0 },
      { opacity: 1, offset: 0.4 },
      { scale: '1', opacity: 1 },
    ],
    duration: 300,
    easing: pop,
  },
  rise: {
    frames: [
      { translate: '0 30px', opacity: 0 },
      { translate: '0 0', opacity: 1 },
    ],
    duration: 400,
    easing: settle,
  },
  /** In from the right edge of the stage. */
  slideIn: {
    frames: [{ translate: 'var(--stage-width) 0' }, { translate: '0 0' }],
    duration: 300,
    easing: settle,
  },
  /** Up from below the stage. */
  slideUp: {
    frames: [{ translate: '0 var(--stage-height)' }, { translate: '0 0' }],
    duration: 400,
    easing: settle,
  },
  /** Grows briefly, for something that has just changed. */
  pulse: {
    frames: [{ scale: '1' }, { scale: '1.25', offset: 0.4 }, { scale: '1' }],
    duration: 250,
    easing: 'ease-out',
  },
  /** Shakes, for a wrong input. */
  shake: {
    frames: [
      { translate: '0 0' },
      { translate: '-8px 0', offset: 0.2 },
      { translate: '7px 0', offset: 0.4 },
      { translate: '-5px 0', offset: 0.6 },
      { translate: '3px 0', offset: 0.8 },
      { translate: '0 0' },
    ],
    duration: 400,
  },
} as const satisfies Record<string, Motion>;

/** Returns the motion played backwards. */
export function reversed(motion: Motion): Motion {
  const frames = motion.frames
    .map((frame) => (typeof frame.offset === 'number' ? { ...frame, offset: 1 - frame.offset } : frame))
    .reverse();
  return { frames, duration: motion.duration, easing: 'ease-in' };
}
