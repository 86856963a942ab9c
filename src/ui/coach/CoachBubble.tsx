import { type CSSProperties, type ReactNode, useEffect } from 'react';
import { delayed } from '../../state/waits';
import { Entrance } from '../motion/Entrance';
import { type Motion, motions } from '../motion/motions';
import { playSound } from '../playSound';
import styles from './CoachBubble.module.css';

const grow: Motion = { ...motions.grow, duration: 200 };
const popSound = 100;

interface EntranceAnimationProps {
  /** Milliseconds. */
  readonly delay?: number;
  /** The point it grows from, as a CSS `transform-origin`. */
  readonly origin?: string;
  readonly className?: string;
  readonly style?: CSSProperties;
  readonly children: ReactNode;
}

/** Pops in once, with a sound. */
export function EntranceAnimation({
  delay = 0,
  origin = 'center',
  style,
  ...entrance
}: EntranceAnimationProps) {
  useEffect(() => delayed(delay + popSound, () => playSound('audio/ftue_bubble_pops.mp3')), [delay]);
  return <Entrance motion={grow} delay={delay} style={{ ...style, transformOrigin: origin }} {...entrance} />;
}

interface CoachBubbleProps extends EntranceAnimationProps {
  /** The most that it may take, in design pixels: it is as large as its words. */
  readonly width: number;
  /** The side with the tip stays in its place; `at` is a share of the width. */
  readonly tip?: { readonly side: 'up' | 'down'; readonly at: number };
  /** For bubbles that cover something to tap: they take the touch, and go. */
  readonly onHeard?: () => void;
}

/** What a coach says. Words in `<b>` stand out. */
export function CoachBubble({
  width,
  tip,
  onHeard,
  className = '',
  style,
  children,
  ...entrance
}: CoachBubbleProps) {
  const look = { '--at': tip?.at ?? 0.5, width: `calc(${width} * var(--u))`, ...style };
  return (
    <EntranceAnimation
      {...entrance}
      className={`${styles.bubble} ${className}`}
      style={look as CSSProperties}
    >
      <div className={styles.body} data-tip={tip?.side} role="status">
        {children}
        {onHeard && <button type="button" className={styles.heard} aria-label="Got it" onClick={onHeard} />}
      </div>
    </EntranceAnimation>
  );
}
