import type { CSSProperties } from 'react';
import { picture, smallPicture } from '../ui/pictures/picture';
import { type FaceName, faceNames, smallAvatar } from '../ui/pictures/pictureSets';
import { numberOf, playerColor } from '../ui/playerColor';
import styles from './avatar.module.css';

/** Returns the cartoon face for a player without a photo. It is always the same for one player. */
export function faceOf(playerId: string): FaceName {
  return faceNames[numberOf(`face ${playerId}`) % faceNames.length]!;
}

/** Returns the URL of the cartoon face for an avatar of this size. */
export function facePicture(playerId: string, size: number): string {
  const face = `faces/${faceOf(playerId)}` as const;
  return size <= smallAvatar ? smallPicture(face) : picture(face);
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
          src={playerId ? facePicture(playerId, size) : picture('avatar_face_image')}
          alt=""
        />
      </span>
    </span>
  );
}
