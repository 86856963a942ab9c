import { Entrance, type EntranceProps } from './Entrance';
import type { Move } from './moves';

const grow: Move = {
  frames: [
    { scale: '0', opacity: 0 },
    { scale: '1', opacity: 1 },
  ],
  duration: 300,
};

interface PopInProps extends EntranceProps {
  /** Milliseconds. */
  readonly duration?: number;
  readonly delay?: number;
  /** Runs when first shown, before the delay: the place for a sound that waits as long. */
  readonly onStart?: () => void;
  readonly onComplete?: () => void;
}

/** Grows out of nothing. */
export function PopIn({ delay = 0, ...props }: PopInProps) {
  return <Entrance move={grow} delay={delay} {...props} />;
}
