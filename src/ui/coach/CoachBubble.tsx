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
  /** Maximum width in design pixels. The bubble is as large as its text. */
  readonly width: number;
  /** The tip's side, which stays in place when the bubble grows, and its position as a share of the width. */
  readonly tip?: { readonly side: 'up' | 'down'; readonly at: number };
  /** For bubbles that cover something to tap: a tap on the bubble calls this, which should close it. */
  readonly onHeard?: () => void;
}

/** A speech bubble with a hint. Words in `<b>` are highlighted. */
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
