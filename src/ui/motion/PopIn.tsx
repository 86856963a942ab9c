import { Entrance, type EntranceProps } from './Entrance';
import { motions } from './motions';

interface PopInProps extends EntranceProps {
  /** Milliseconds. */
  readonly duration?: number;
  readonly delay?: number;
  /** Called when it begins to grow, after the delay. */
  readonly onStart?: () => void;
  readonly onComplete?: () => void;
}

export function PopIn({ delay = 0, ...props }: PopInProps) {
  return <Entrance motion={motions.grow} delay={delay} {...props} />;
}
