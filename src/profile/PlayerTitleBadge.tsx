import type { CSSProperties } from 'react';
import { LongText } from '../ui/frame/LongText';
import { badgeName, smallPicture } from '../ui/pictures/picture';
import styles from './PlayerTitleBadge.module.css';

interface PlayerTitleBadgeProps {
  readonly badge?: string;
  readonly title?: string;
  readonly color?: string;
  /** In design pixels. */
  readonly height?: number;
  readonly textSize?: number;
  readonly badgeScale?: number;
  readonly badgeOnRight?: boolean;
}

/** The title that a player has chosen, with its badge. */
export function PlayerTitleBadge({
  badge = 'bdgNewbie',
  title = 'Newbie',
  color = '#00000094',
  height = 21,
  textSize = 16,
  badgeScale = 1.5,
  badgeOnRight = false,
}: PlayerTitleBadgeProps) {
  const style = { '--h': height, '--t': textSize, '--b': badgeScale, background: color } as CSSProperties;
  return (
    <span className={styles.chip} data-right={badgeOnRight || undefined} style={style}>
      <img src={smallPicture(badgeName(badge))} alt="" />
      <LongText>{title}</LongText>
    </span>
  );
}
