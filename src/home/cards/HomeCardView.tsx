import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { service } from '../../registry/services';
import { inNextFrame } from '../../state/waits';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { type PictureName, picture } from '../../ui/pictures/picture';
import { HomeCardsKey } from './HomeCards';
import styles from './HomeCardView.module.css';
import type { UsablePile } from './orderHomeCards';

interface HomeCardViewProps {
  readonly colors: readonly [from: string, to: string, edge: string];
  readonly tag?: string;
  /** A separate line above the title. */
  readonly above?: ReactNode;
  readonly title: ReactNode;
  /** A picture that fills the card's background. */
  readonly ground?: PictureName;
  readonly button: string;
  readonly onTap: () => unknown;
  /** The pile that the card comes from. Set if a tap on the card moves it to the end. */
  readonly pile?: UsablePile;
  readonly beside?: ReactNode;
  /** Gives the text more width, for cards with a small picture. */
  readonly isWide?: boolean;
  /** The picture on the right. */
  readonly children?: ReactNode;
}

/** In design pixels. The first one is the style sheet's: setting it would lay out the page again for each card. */
const titleSizes = ['', '21', '16', '12'];

/** Layout of all cards: text on the left, a picture on the right, one button. */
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
  useLayoutEffect(
    () =>
      inNextFrame(() => {
        const words = text.current!;
        // With a large font long titles would push the button off the card.
        for (const size of titleSizes) {
          words.style.setProperty('--title-size', size);
          if (words.scrollHeight <= words.clientHeight) break;
        }
      }),
    [title],
  );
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
