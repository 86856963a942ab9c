import type { ReactNode } from 'react';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { CountdownLabel } from '../../ui/CountdownLabel';
import { LongText } from '../../ui/frame/LongText';
import { picture } from '../../ui/pictures/picture';
import { compactNumber } from '../../ui/text';
import { isTabletLayout } from '../../ui/units';
import styles from './GoalTile.module.css';

interface GoalTileProps {
  readonly title: readonly [string, string];
  /** How far it is to go, where there is room for it: on tablets. */
  readonly fact?: string | undefined;
  /** At the left end. */
  readonly children: ReactNode;
  readonly label?: ReactNode;
  /** A reward waits here. */
  readonly isClaimable?: boolean;
  /** Points fly here. */
  readonly name?: 'race' | 'quest';
  readonly onTap?: () => unknown;
}

/** What the group plays for, on its home. */
export function GoalTile({ title, fact, children, label, isClaimable, name, onTap }: GoalTileProps) {
  return (
    <div className={styles.seat} data-coach={name}>
      <SoundButton className={styles.tile} onTap={onTap}>
        <span className={styles.strip} data-claim={isClaimable || undefined} />
        {children}
        <span className={styles.title}>
          {fact && isTabletLayout() ? (
            <>
              {title.join(' ')}
              <small>{fact}</small>
            </>
          ) : (
            <LongText>
              {title[0]}
              <br />
              {title[1]}
            </LongText>
          )}
        </span>
        <span className={styles.label}>{isClaimable ? 'Claim Reward!' : label}</span>
      </SoundButton>
    </div>
  );
}

export const TimeLeft = ({ end }: { readonly end: number }) => (
  <>
    <img src={picture('quest/timer_img_anim')} alt="" />
    <CountdownLabel end={end} />
  </>
);

interface StandingBadgeProps {
  readonly points: number;
  readonly position?: number | undefined;
}

/** The player's cup with place and points. */
export const RaceRankBadge = ({ points, position }: StandingBadgeProps) => (
  <span className={styles.cup}>
    <img src={picture('groups/group_trophy_icn')} alt="" />
    {position !== undefined && <span className={styles.place}>{position}</span>}
    <span className={styles.points}>
      <img src={picture('groups/group_points_icn')} alt="" />
      {compactNumber(points)}
    </span>
  </span>
);

interface BoxRingProps {
  readonly children: ReactNode;
  /** 0 to 1. */
  readonly progress: number;
}

/** A ring that fills around the quest's box. */
export const BoxRing = ({ children, progress }: BoxRingProps) => (
  <span className={styles.ring}>
    <svg viewBox="0 0 66 66" aria-hidden="true">
      <circle cx="33" cy="33" r="30" />
      <circle cx="33" cy="33" r="30" pathLength="1" style={{ strokeDashoffset: 1 - progress }} />
    </svg>
    {children}
  </span>
);
