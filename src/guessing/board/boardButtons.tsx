import { useState } from 'react';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { type PictureName, picture } from '../../ui/pictures/picture';
import styles from './boardButtons.module.css';

interface ActionProps {
  readonly onTap: () => void;
}

const Image = ({ name }: { name: PictureName }) => <img src={picture(name)} alt="" />;

/** The close button in the corner of the drawing. */
export function BoardCloseButton({ onTap }: ActionProps) {
  return (
    <SoundButton label="Close" onTap={onTap} className={styles.round}>
      <Image name="guess_close_btn" />
    </SoundButton>
  );
}

/** Completes the drawing at once, then fades out. */
export function FastForwardButton({ onTap }: ActionProps) {
  const [isUsed, setUsed] = useState(false);
  const use = () => {
    setUsed(true);
    onTap();
  };
  return (
    <SoundButton
      label="Fast forward"
      onTap={use}
      disabled={isUsed}
      className={`${styles.round} ${isUsed ? styles.used : ''}`}
    >
      <Image name="guess_fastfrwrd_btn" />
    </SoundButton>
  );
}

export function ShuffleTilesButton({ onTap }: ActionProps) {
  return (
    <SoundButton
      label="Shuffle letters"
      onTap={onTap}
      sound="audio/shuffle_tiles.mp3"
      className={styles.tile}
    >
      <Image name="shuffle_icn" />
    </SoundButton>
  );
}

interface RecallProps extends ActionProps {
  /** Highlights the button after a wrong word. */
  readonly isWanted: boolean;
}

export function RecallTilesButton({ onTap, isWanted }: RecallProps) {
  return (
    <SoundButton
      label="Take all letters back"
      onTap={onTap}
      sound="audio/recall_tiles.mp3"
      className={`${styles.tile} ${isWanted ? styles.wanted : ''}`}
    >
      <Image name="return_icn" />
    </SoundButton>
  );
}

/** Skips the rest of a guess's replay. */
export function PlaybackSkipButton({ onTap }: ActionProps) {
  return (
    <SoundButton label="Fast forward" onTap={onTap} className={styles.skip}>
      <Image name="fast_frwd_btn" />
    </SoundButton>
  );
}
