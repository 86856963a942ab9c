import type { CSSProperties } from 'react';
import type { StreakBreakReason } from '../../../records/enumerations';
import { DepthButton } from '../../../ui/buttons/DepthButton';
import type { Overlay } from '../../../ui/overlays/overlays';
import { showPopup } from '../../../ui/overlays/showPopup';
import { useClose } from '../../../ui/overlays/useClose';
import { picture } from '../../../ui/pictures/picture';
import { compactNumber, isolateName } from '../../../ui/text';
import styles from './showStreakBroken.module.css';

interface BrokenStreak {
  readonly groupName: string;
  readonly reason: StreakBreakReason;
  readonly lostStreak: number;
  readonly currentStreak: number;
}

export const showStreakBroken = (streak: BrokenStreak): Overlay =>
  showPopup(<StreakBrokenPopup {...streak} />);

const missed = (groupName: string) =>
  `${isolateName(groupName)} missed a drawing! Your Group Streak is broken`;
const reasons: Readonly<Record<StreakBreakReason, (groupName: string) => string>> = {
  groupDrawingExpired: missed,
  groupDrawingFailed: missed,
};

function StreakBrokenPopup({ groupName, reason, lostStreak, currentStreak }: BrokenStreak) {
  const close = useClose();
  const paper = { '--paper-image': `url("${picture('groups/streakbreak_popup_bg')}")` } as CSSProperties;
  const plate = { backgroundImage: `url("${picture('groups/streak_number_bg')}")` };
  return (
    <div className={styles.page}>
      <div className={styles.card}>
        <div className={styles.head} style={paper}>
          <h2>Streak Broken</h2>
          <span>What is broken, can be mended!</span>
        </div>
        <img className={styles.flame} src={picture('groups/streak_large_img')} alt="" />
        <div className={styles.numbers} style={plate}>
          <Streak name="Lost streak" value={lostStreak} />
          <Streak name="Streak now" value={currentStreak} />
        </div>
        <p>{currentStreak > 0 ? 'Your Group Streak was broken and rebuilt!' : reasons[reason](groupName)}</p>
        <DepthButton label="OKAY" width={250} height={42} onTap={() => close()} />
      </div>
    </div>
  );
}

function Streak({ name, value }: { name: string; value: number }) {
  return (
    <span role="img" aria-label={`${name}: ${value}`}>
      <img src={picture('groups/streak_icn')} alt="" />
      {compactNumber(value)}
    </span>
  );
}
