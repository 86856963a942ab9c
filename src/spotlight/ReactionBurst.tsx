import { type CSSProperties, useEffect } from 'react';
import { type Reaction, reactionPicture } from '../ui/pictures/reactionPicture';
import { playSound } from '../ui/playSound';
import styles from './ReactionBurst.module.css';

/**
 * Position and size in percent of the drawing, and rotation in degrees: a large one in the middle, others around it.
 */
const pieces = [
  [50, 52, 25, 0],
  [23, 30, 13, -16],
  [78, 28, 14, 14],
  [20, 64, 11, 12],
  [82, 62, 12, -12],
  [38, 79, 9, -10],
  [67, 81, 10, 16],
  [51, 16, 9, 6],
  [11, 15, 7, -20],
  [90, 11, 7, 18],
  [10, 87, 7, 14],
  [90, 87, 7, -16],
] as const;

/** Animates the chosen reaction over the drawing. */
export function ReactionBurst({ reaction }: { readonly reaction: Reaction }) {
  useEffect(() => playSound('audio/celebration_text_pops.mp3'), []);
  return (
    <div className={styles.burst} role="status" aria-label={`You reacted with ${reaction}`}>
      {pieces.map(([x, y, size, turn]) => (
        <img
          key={`${x} ${y}`}
          src={reactionPicture(reaction)}
          alt=""
          style={
            {
              left: `${x}%`,
              top: `${y}%`,
              width: `${size}%`,
              '--turn': `${turn}deg`,
              '--from': `${(50 - x) / (size / 100)}% ${(52 - y) / (size / 100)}%`,
            } as CSSProperties
          }
        />
      ))}
    </div>
  );
}
