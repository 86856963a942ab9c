import type { CSSProperties, ReactNode, Ref } from 'react';
import { type PictureName, picture } from '../pictures/picture';
import styles from './ScreenBackground.module.css';

interface BackgroundProps {
  readonly ref?: Ref<HTMLDivElement>;
  readonly children?: ReactNode;
  readonly className?: string;
}

/** The night sky over Pencil Town, behind most screens. */
export function ScreenBackground(props: BackgroundProps) {
  return <Background image="background" tablet="background_tablet" {...props} />;
}

/** The darker background of the group screens. */
export function GroupBackground(props: BackgroundProps) {
  return <Background image="Group_Bg" tablet="Group_Bg" {...props} />;
}

interface Pictures {
  readonly image: PictureName;
  readonly tablet: PictureName;
}

function Background({ ref, image, tablet, children, className = '' }: BackgroundProps & Pictures) {
  const style = { '--phone': `url("${picture(image)}")`, '--tablet': `url("${picture(tablet)}")` };
  return (
    <div ref={ref} className={`${styles.background} ${className}`} style={style as CSSProperties}>
      {children}
    </div>
  );
}
