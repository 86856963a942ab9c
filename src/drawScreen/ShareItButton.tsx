import { useState } from 'react';
import { offerDrawing } from '../sharing/offerDrawing';
import { SoundButton } from '../ui/buttons/SoundButton';
import { FitText } from '../ui/frame/FitText';
import { LoadingSpinner } from '../ui/loading/LoadingSpinner';
import { picture } from '../ui/pictures/picture';
import styles from './SentOverlay.module.css';

interface ShareItButtonProps {
  readonly drawingId: string;
  /** The drawing as a PNG. */
  readonly image: Promise<Uint8Array | undefined>;
}

/** Shares the drawing that was just sent with other apps on the phone. */
export function ShareItButton({ drawingId, image }: ShareItButtonProps) {
  const [isBusy, setBusy] = useState(false);
  const share = async () => {
    setBusy(true);
    await offerDrawing(drawingId, image, () => setBusy(false));
  };
  return (
    <SoundButton className={styles.share} disabled={isBusy} onTap={share}>
      {isBusy ? <LoadingSpinner /> : <img src={picture('groups/share_but_icn')} alt="" />}
      <FitText>Share It</FitText>
    </SoundButton>
  );
}
