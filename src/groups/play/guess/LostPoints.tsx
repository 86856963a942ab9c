import { useEffect, useRef } from 'react';
import { delayed } from '../../../state/waits';
import { RewardBanner, type RewardBannerHandle } from '../../../ui/celebration/RewardBanner';
import { picture } from '../../../ui/pictures/picture';
import styles from './LostPoints.module.css';

interface LostPointsProps {
  readonly points: number;
}

/** Milliseconds until the streak's animation has ended. */
const appearsAfter = 2500;

/** The points that the player loses together with the group's streak. */
export function LostPoints({ points }: LostPointsProps) {
  const banner = useRef<RewardBannerHandle>(null);
  useEffect(() => delayed(appearsAfter, () => void banner.current?.show()), []);
  return (
    <div className={styles.banner}>
      <RewardBanner ref={banner} amount={-points} unit="points" isLoss />
    </div>
  );
}

/** An empty space of the same height, when nothing was lost. */
export const NothingLost = () => <div className={styles.nothing} />;

/** Shown while others can still guess the drawing: the player loses points, but the group keeps its streak. */
export const LostPointsNote = ({ points }: LostPointsProps) => (
  <div className={styles.note}>
    <img src={picture('groups/group_points_icn')} alt="" />
    You lost {points} Points
  </div>
);
