import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { type PictureName, picture } from '../../ui/pictures/picture';
import styles from './HomeCardView.module.css';

interface HomeCardViewProps {
  readonly colors: readonly [from: string, to: string, edge: string];
  readonly tag?: string;
  /** A line of its own above the title. */
  readonly above?: ReactNode;
  readonly title: ReactNode;
  /** A picture that fills the card. */
  readonly ground?: PictureName;
  readonly button: string;
  readonly onTap: () => unknown;
  readonly beside?: ReactNode;
  /** The picture is small and leaves the words more room. */
  readonly isWide?: boolean;
  /** The picture. */
  readonly children?: ReactNode;
}

/** What all cards share: words on the left, a picture on the right, one button. */
export function HomeCardView({
  colors,
  tag,
  above,
  title,
  button,
  onTap,
  beside,
  isWide,
  ground,
  children,
}: HomeCardViewProps) {
  const [from, to, edge] = colors;
  const style = {
    '--from': from,
    '--to': to,
    '--edge-color': edge,
    ...(ground && { background: `url("${picture(ground)}") center / cover` }),
  } as React.CSSProperties;
  const text = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another title has another length
  useLayoutEffect(() => {
    const words = text.current!;
    words.removeAttribute('data-full');
    words.toggleAttribute('data-full', words.scrollHeight > words.clientHeight);
  }, [title]);
  return (
    <article className={styles.slot}>
      <div className={styles.card} style={style} data-ground={ground}>
        <div className={styles.art}>{children}</div>
        <div ref={text} className={styles.text} data-wide={isWide}>
          {tag && <span className={styles.tag}>{tag}</span>}
          {above}
          <h2>{title}</h2>
          <div className={styles.action}>
            <DepthButton label={button} onTap={onTap} height={34} fontSize={17} className={styles.button} />
            {beside}
          </div>
        </div>
      </div>
    </article>
  );
}
