import { FitText } from '../frame/FitText';
import { picture } from '../pictures/picture';
import styles from './levels.module.css';

interface LevelPillProps {
  readonly level: number;
  /** Completed part of the level, 0 to 1. */
  readonly fraction: number;
  readonly background?: string;
}

/** A progress bar with "Level 7" in it. */
function LevelPill({ level, fraction, background = '#000' }: LevelPillProps) {
  const share = Number.isNaN(fraction) ? 0 : Math.min(1, Math.max(0, fraction));
  return (
    <span className={styles.pill} style={{ background }}>
      <span className={styles.fill} style={{ scale: `${share} 1` }} />
      <FitText className={styles.label}>Level {level}</FitText>
    </span>
  );
}

interface LevelProgressBadgeProps extends LevelPillProps {
  /** Height in design pixels. */
  readonly size?: number;
  readonly drop?: React.Ref<HTMLImageElement>;
}

/** A level's progress bar with an experience drop at its left end. */
export function LevelProgressBadge({ size = 36, drop, ...pill }: LevelProgressBadgeProps) {
  return (
    <span className={styles.badge} style={{ height: `calc(${size} * var(--u))` }}>
      <img ref={drop} className={styles.drop} src={picture('xp_icn')} alt="" />
      <LevelPill {...pill} />
    </span>
  );
}
