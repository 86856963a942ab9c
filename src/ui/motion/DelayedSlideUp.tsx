import { Entrance, type EntranceProps } from './Entrance';
import type { Move } from './moves';

const fromBelow: Move = { frames: [{ translate: '0 30px' }, { translate: '0 0' }], duration: 600 };

/** Stands a little too low for 3.2 s, then moves into its place. */
export function DelayedSlideUp(props: EntranceProps) {
  return <Entrance move={fromBelow} delay={3200} {...props} />;
}
