import { type ReactNode, useEffect, useRef, useState } from 'react';
import { delayed } from '../../../state/waits';
import type { Motion } from '../../../ui/motion/motions';
import { play } from '../../../ui/motion/play';
import styles from './CardSwap.module.css';

interface Side {
  /** Identifies the content. A new value starts the animation. */
  readonly cue: string;
  readonly children: ReactNode;
}

const leave: Motion = {
  frames: [
    { opacity: 1, scale: '1' },
    { opacity: 0, scale: '0' },
  ],
  duration: 200,
};
const arrive: Motion = { frames: [{ scale: '0.8' }, { scale: '1' }], duration: 200 };

/** Animates a change of content: the old one shrinks, the new one grows in its place. */
export function CardSwap({ cue, isAnimated, children }: Side & { readonly isAnimated: boolean }) {
  const latest = useRef(children);
  const [{ shown, gone }, turn] = useState<{ shown: string; gone?: Side }>({ shown: cue });
  if (shown !== cue) {
    turn({ shown: cue, ...(isAnimated && { gone: { cue: shown, children: latest.current } }) });
  }
  latest.current = children;
  useEffect(() => gone && delayed(leave.duration, () => turn(({ shown }) => ({ shown }))), [gone]);
  return (
    <>
      {gone && (
        <SwapSide key={gone.cue} motion={leave}>
          {gone.children}
        </SwapSide>
      )}
      <SwapSide key={cue} motion={gone && arrive}>
        {children}
      </SwapSide>
    </>
  );
}

function SwapSide({
  motion,
  children,
}: {
  readonly motion: Motion | undefined;
  readonly children: ReactNode;
}) {
  const element = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (motion) void play(element, motion);
  }, [motion]);
  return (
    <div ref={element} className={styles.side}>
      {children}
    </div>
  );
}
