import type { CSSProperties, ReactNode } from 'react';
import { type PictureName, picture } from '../pictures/picture';
import styles from './ScreenBackground.module.css';

interface BackgroundProps {
  readonly children?: ReactNode;
  readonly className?: string;
}

/** The night over Pencil Town, behind most screens. */
export function ScreenBackground(props: BackgroundProps) {
  return <Background image="background" {...props} />;
}

/** The darker night of the group screens. */
export function GroupBackground(props: BackgroundProps) {
  return <Background image="Group_Bg" {...props} />;
}

function Background({ image, children, className = '' }: BackgroundProps & { image: PictureName }) {
  const style: CSSProperties = { backgroundImage: `url("${picture(image)}")` };
  return (
    <div className={`${styles.background} ${className}`} style={style}>
      {children}
    </div>
  );
}
