import { type CSSProperties, type ReactNode, useEffect } from 'react';
import { delayed } from '../../state/waits';
import { Entrance } from '../motion/Entrance';
import { type Motion, motions } from '../motion/motions';
import { type PictureName, picture } from '../pictures/picture';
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
  /** The bubble's shape, with a tip that points at what it explains. */
  readonly image: PictureName;
  /** Design pixels. */
  readonly width: number;
  readonly height: number;
  /** Vertical position of the text in the bubble, from -1 (top) to 1 (bottom). */
  readonly textPlace?: number;
  /** For bubbles that cover something to tap: a tap on the bubble calls this, which should close it. */
  readonly onHeard?: () => void;
}

/** A speech bubble with a hint. Words in `<b>` are highlighted. */
export function CoachBubble({
  image,
  width,
  height,
  textPlace = 0,
  onHeard,
  className = '',
  style,
  children,
  ...entrance
}: CoachBubbleProps) {
  const look = {
    '--image': `url("${picture(image)}")`,
    '--place': `${(textPlace + 1) * 50}%`,
    width: `calc(${width} * var(--u))`,
    height: `calc(${height} * var(--u))`,
    ...style,
  };
  return (
    <EntranceAnimation
      {...entrance}
      className={`${styles.bubble} ${className}`}
      style={look as CSSProperties}
    >
      <div className={styles.text} role="status">
        {children}
      </div>
      {onHeard && <button type="button" className={styles.heard} aria-label="Got it" onClick={onHeard} />}
    </EntranceAnimation>
  );
}
