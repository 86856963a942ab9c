import type { ReactNode } from 'react';
import { SoundButton } from '../ui/buttons/SoundButton';
import { picture } from '../ui/pictures/picture';
import styles from './avatar.module.css';
import { sideStyle } from './PlaceholderAvatar';

/** Avatar of Pencilo, the opponent in the practice game. */
export function PenciloAvatar({ size }: { size: number }) {
  return (
    <span className={styles.avatar} style={sideStyle(size)}>
      <span className={styles.frame} style={{ background: '#fff' }}>
        <img className={styles.inset} src={picture('ftue_pencilo_avatar')} alt="Pencilo" />
      </span>
    </span>
  );
}

/** Avatar of an opponent who hasn't been found yet. */
export function IconAvatar({ size, color = '#fff' }: { size: number; color?: string }) {
  return (
    <span className={styles.avatar} style={sideStyle(size)}>
      <span className={styles.frame} style={{ background: color }}>
        <span className={styles.icon} aria-hidden="true">
          ?
        </span>
      </span>
    </span>
  );
}

interface CameraAvatarProps {
  readonly size: number;
  /** The picture or a placeholder. */
  readonly children: ReactNode;
  readonly onCamera: () => void;
}

/** An avatar with a camera button to change it. */
export function CameraAvatar({ size, children, onCamera }: CameraAvatarProps) {
  return (
    <SoundButton label="Add a Photo" className={styles.avatar} style={sideStyle(size)} onTap={onCamera}>
      {children}
      <img
        className={styles.corner}
        src={picture('camera_icn')}
        alt=""
        style={{ width: `calc(${size * 0.375} * var(--u))` }}
      />
    </SoundButton>
  );
}

/** A picture that isn't uploaded yet, in the shape of an avatar. */
export function RoundedImage({ size, address }: { size: number; address: string }) {
  return (
    <span className={styles.avatar} style={sideStyle(size)}>
      <span className={styles.frame}>
        <img className={styles.photo} src={address} alt="" />
      </span>
    </span>
  );
}
