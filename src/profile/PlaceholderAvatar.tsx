import type { CSSProperties } from 'react';
import { picture } from '../ui/pictures/picture';
import { type FaceName, faceNames } from '../ui/pictures/pictureSets';
import { numberOf, playerColor } from '../ui/playerColor';
import styles from './avatar.module.css';

/** Returns the cartoon face for a player without a photo. It is always the same for one player. */
export function faceOf(playerId: string): FaceName {
  return faceNames[numberOf(`face ${playerId}`) % faceNames.length]!;
}

/** Style for all avatars. `size` is the width and height in design pixels. */
export const sideStyle = (size: number, more: CSSProperties = {}): CSSProperties =>
  ({ '--s': `calc(${size} * var(--u))`, ...more }) as CSSProperties;

interface PlaceholderAvatarProps {
  /** Width and height in design pixels. */
  readonly size: number;
  /** Without it, a neutral face for an unknown player. */
  readonly playerId?: string;
  readonly color?: string;
  readonly whiteShadow?: boolean;
}

export function PlaceholderAvatar({ size, playerId, color, whiteShadow }: PlaceholderAvatarProps) {
  const background = color ?? (playerId ? playerColor(playerId) : undefined);
  return (
    <span className={styles.avatar} style={sideStyle(size)}>
      <span className={`${styles.frame} ${whiteShadow ? styles.shadow : ''}`} style={{ background }}>
        <img
          className={styles.face}
          src={picture(playerId ? `faces/${faceOf(playerId)}` : 'avatar_face_image')}
          alt=""
        />
      </span>
    </span>
  );
}
