import { Entrance, type EntranceProps } from './Entrance';
import type { Move } from './moves';

const fromRight: Move = {
  frames: [
    { translate: '50px 0', opacity: 0 },
    { translate: '0 0', opacity: 1 },
  ],
  duration: 600,
};

/** Slides in from the right after 2.5 s. */
export function DelayedSlideIn(props: EntranceProps) {
  return <Entrance move={fromRight} delay={2500} {...props} />;
}
