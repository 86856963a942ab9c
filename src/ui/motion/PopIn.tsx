import { Entrance, type EntranceProps } from './Entrance';
import { motions } from './motions';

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
  return <Entrance motion={motions.grow} delay={delay} {...props} />;
}
