import type { Ref } from 'react';
import { DepthButton } from '../ui/buttons/DepthButton';
import { motions } from '../ui/motion/motions';
import { Reveal, type RevealHandle } from '../ui/motion/Reveal';

const entrance = { ...motions.pop, duration: 250 };

/** The OK button after a drawing was sent. Hidden until the screen's animation script shows it. */
export function AnimatedOkayButton({ ref, onTap }: { ref: Ref<RevealHandle>; onTap: () => unknown }) {
  return (
    <Reveal ref={ref} motion={entrance}>
      <DepthButton label="OKAY" onTap={onTap} width="100%" height="calc(44 * var(--hu))" fontSize={18} />
    </Reveal>
  );
}
