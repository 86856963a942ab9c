import { PopupCloseButton } from '../../ui/buttons/PopupCloseButton';
import { SpinningLight } from '../../ui/decorations/SpinningLight';
import { Entrance } from '../../ui/motion/Entrance';
import { FadeInOnShow } from '../../ui/motion/FadeInOnShow';
import type { Motion } from '../../ui/motion/motions';
import { openOverlay } from '../../ui/overlays/overlays';
import { badgePicture } from '../../ui/pictures/picture';
import styles from './showEarnedBadge.module.css';

interface EarnedBadge {
  readonly badge: string;
  readonly title: string;
  /** The level in which the badge was earned. */
  readonly level: number;
}

/** Shows one of the player's badges in large. */
export function showEarnedBadge(earned: EarnedBadge): void {
  openOverlay(<EarnedAtLevelPopup {...earned} />, { barrier: 'rgb(0 0 0 / 0.95)', dismissible: true });
}

const spinIn: Motion = {
  frames: [
    { scale: '0', rotate: 'y 540deg', opacity: 0 },
    { scale: '1', rotate: 'y 0deg', opacity: 1 },
  ],
  duration: 600,
  easing: 'cubic-bezier(0.22, 1, 0.36, 1)',
};

function EarnedAtLevelPopup({ badge, title, level }: EarnedBadge) {
  return (
    <section className={styles.middle} aria-label={title}>
      <PopupCloseButton className={styles.close} />
      <SpinningLight />
      <Entrance motion={spinIn} delay={300} className={styles.badge}>
        <img src={badgePicture(badge)} alt="" />
      </Entrance>
      <FadeInOnShow duration={300} delay={1050} className={styles.words}>
        <h2>{title}</h2>
        Earned at level {level}
      </FadeInOnShow>
    </section>
  );
}
