import { type ReactNode, useRef } from 'react';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { CountdownLabel, TimerIcon } from '../../ui/CountdownLabel';
import { FitText } from '../../ui/frame/FitText';
import { AnimatedNumber } from '../../ui/motion/AnimatedNumber';
import { useReplacement } from '../../ui/motion/useReplacement';
import { picture } from '../../ui/pictures/picture';
import { compactNumber } from '../../ui/text';
import { useTabletLayout } from '../../ui/useTabletLayout';
import styles from './GoalTile.module.css';

interface GoalTileProps {
  readonly title: readonly [string, string];
  /** The progress as text. Shown only on tablets, which have room for it. */
  readonly fact?: string | undefined;
  /** Shown at the left end. */
  readonly children: ReactNode;
  readonly label?: ReactNode;
  /** True if the player can claim a reward. */
  readonly isClaimable?: boolean;
  /** Names the tile for hints and notices. */
  readonly name?: 'race' | 'quest';
  readonly onTap?: () => unknown;
}

/** A quest or race on the group's home. */
export function GoalTile({ title, fact, children, label, isClaimable, name, onTap }: GoalTileProps) {
  const isTablet = useTabletLayout();
  return (
    <div className={styles.seat} data-coach={name}>
      <SoundButton className={styles.tile} onTap={onTap}>
        <span className={styles.strip} data-claim={isClaimable || undefined} />
        {children}
        <span className={styles.title}>
          {isTablet ? (
            <>
              {title.join(' ')}
              {fact && <small>{fact}</small>}
            </>
          ) : (
            <FitText atStart>
              {title[0]}
              <br />
              {title[1]}
            </FitText>
          )}
        </span>
        <span className={styles.label}>{isClaimable ? <FitText atStart>Claim Reward!</FitText> : label}</span>
      </SoundButton>
    </div>
  );
}

export const TimeLeft = ({ end }: { readonly end: number }) => (
  <>
    <TimerIcon size={17} isStill />
    <CountdownLabel end={end} />
  </>
);

interface RaceRankBadgeProps {
  readonly points: number;
  readonly position?: number | undefined;
}

/** A trophy with the player's rank and points, which counts up to new points. */
export const RaceRankBadge = ({ points, position }: RaceRankBadgeProps) => (
  <span className={styles.cup}>
    <img src={picture('groups/group_trophy_icn')} alt="" />
    <Place position={position} />
    <span className={styles.points}>
      <img src={picture('groups/group_points_icn')} alt="" />
      <AnimatedNumber value={points} duration={500} format={compactNumber} />
    </span>
  </span>
);

function Place({ position }: { readonly position: number | undefined }) {
  const badge = useRef<HTMLSpanElement>(null);
  const shown = useReplacement(badge, position);
  if (shown === undefined) return null;
  return (
    <span ref={badge} className={styles.place}>
      {shown}
    </span>
  );
}

interface BoxRingProps {
  readonly children: ReactNode;
  /** From 0 to 1. */
  readonly progress: number;
}

/** A progress ring around the quest's box. */
export const BoxRing = ({ children, progress }: BoxRingProps) => (
  <span className={styles.ring}>
    <svg viewBox="0 0 66 66" aria-hidden="true">
      <circle cx="33" cy="33" r="30" />
      <circle cx="33" cy="33" r="30" pathLength="1" style={{ strokeDashoffset: 1 - progress }} />
    </svg>
    {children}
  </span>
);
