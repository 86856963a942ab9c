import type { ReactNode } from 'react';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { FitText } from '../../ui/frame/FitText';
import { LoadingSpinner } from '../../ui/loading/LoadingSpinner';
import { Entrance } from '../../ui/motion/Entrance';
import type { Motion } from '../../ui/motion/motions';
import { type PictureName, picture } from '../../ui/pictures/picture';
import styles from './ClaimCard.module.css';

const grow: Motion = {
  frames: [
    { scale: '0.25', opacity: 0 },
    { scale: '1', opacity: 1 },
  ],
  duration: 300,
  easing: 'ease-in',
};
const drop: Motion = {
  frames: [{ translate: '0 -22px' }, { translate: '0 0' }],
  duration: 300,
  easing: 'ease-in',
};

interface ClaimCardProps {
  readonly image: PictureName;
  readonly children: ReactNode;
  readonly button: string;
  readonly delay?: number;
  readonly isBusy?: boolean;
  readonly onTap: () => unknown;
}

/** A paper card with one button and a picture over its upper edge. */
export const ClaimCard = ({ image, children, button, delay = 0, isBusy, onTap }: ClaimCardProps) => (
  <Entrance motion={grow} delay={delay} className={styles.card}>
    <Entrance motion={drop} delay={delay + 200} className={styles.image}>
      <img src={picture(image)} alt="" />
    </Entrance>
    <p>
      <FitText>{children}</FitText>
    </p>
    <DepthButton label={button} width={262} height={47} fontSize={21} disabled={isBusy} onTap={onTap}>
      {isBusy && (
        <span className={styles.busy}>
          <LoadingSpinner size={24} />
        </span>
      )}
    </DepthButton>
  </Entrance>
);
