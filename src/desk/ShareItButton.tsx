import { type Ref, useState } from 'react';
import { shareDrawing } from '../services/sharing/shareDrawing';
import { SoundButton } from '../ui/buttons/SoundButton';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import { moves } from '../ui/motion/moves';
import { Reveal, type RevealHandle } from '../ui/motion/Reveal';
import { showToast } from '../ui/overlays/toasts';
import { picture } from '../ui/pictures/picture';
import styles from './SentOverlay.module.css';

interface ShareItButtonProps {
  readonly ref: Ref<RevealHandle>;
  /** The drawing as a PNG. */
  readonly image: Promise<Uint8Array | undefined>;
}

/** Offers the drawing that was just sent to the phone's other apps. */
export function ShareItButton({ ref, image }: ShareItButtonProps) {
  const [isBusy, setBusy] = useState(false);
  const share = async () => {
    setBusy(true);
    try {
      const png = await image;
      if (!png) throw new Error('There is no picture to share');
      if ((await shareDrawing(png)) === 'saved') showToast('Your drawing is in your downloads.');
    } catch (error) {
      console.error('A drawing could not be shared', error);
      showToast('Your drawing could not be shared.');
    } finally {
      setBusy(false);
    }
  };
  return (
    <Reveal ref={ref} move={moves.fade} className={styles.shareSeat}>
      <SoundButton className={styles.share} disabled={isBusy} onTap={share}>
        {isBusy ? <LoadingSpinner /> : <img src={picture('groups/share_but_icn')} alt="" />}
        Share It
      </SoundButton>
    </Reveal>
  );
}
