import { useEffect, useRef } from 'react';
import { delayed } from '../../../state/waits';
import { RewardBanner, type RewardBannerHandle } from '../../../ui/celebration/RewardBanner';
import { picture } from '../../../ui/pictures/picture';
import styles from './LostPoints.module.css';

interface LostPointsProps {
  readonly points: number;
}

/** After the streak has run down. */
const appearsAfter = 2500;

/** What the player loses together with the streak. */
export function LostPoints({ points }: LostPointsProps) {
  const banner = useRef<RewardBannerHandle>(null);
  useEffect(() => delayed(appearsAfter, () => void banner.current?.show()), []);
  return (
    <div className={styles.banner}>
      <RewardBanner ref={banner} amount={-points} unit="points" isLoss />
    </div>
  );
}

/** Keeps the room of a loss. */
export const NothingLost = () => <div className={styles.nothing} />;

/** While the drawing can still be guessed, points are all that is lost. */
export const LostPointsNote = ({ points }: LostPointsProps) => (
  <div className={styles.note}>
    <img src={picture('groups/group_points_icn')} alt="" />
    You lost {points} Points
  </div>
);
