import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { service } from '../../registry/services';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { type PictureName, picture } from '../../ui/pictures/picture';
import { HomeCardsKey } from './HomeCards';
import styles from './HomeCardView.module.css';
import type { UsablePile } from './orderHomeCards';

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
  /** Where the card comes from, if a tap beside its button makes room for the next one. */
  readonly pile?: UsablePile;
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
  pile,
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
  const putAside = ({ target }: React.MouseEvent) => {
    if (pile && !(target as Element).closest('button')) service(HomeCardsKey).use(pile);
  };
  const text = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another title has another length
  useLayoutEffect(() => {
    const words = text.current!;
    words.removeAttribute('data-full');
    words.toggleAttribute('data-full', words.scrollHeight > words.clientHeight);
  }, [title]);
  return (
    <article className={styles.slot}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: only puts the card aside; its button is what matters */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: as above */}
      <div className={styles.card} style={style} data-ground={ground} onClick={putAside}>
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
