import { useState } from 'react';
import { delayMilliseconds } from '../state/waits';
import { useClose } from '../ui/overlays/useClose';
import { picture } from '../ui/pictures/picture';
import styles from './SpotlightIntro.module.css';

/** Milliseconds from the tap until the last line has faded. */
const fadeOutTime = 850;

/** Explains Spotlight to players who open it for the first time. */
export function SpotlightIntro() {
  const close = useClose();
  const [isLeaving, setLeaving] = useState(false);
  const leave = async () => {
    if (isLeaving) return;
    setLeaving(true);
    await delayMilliseconds(fadeOutTime);
    close();
  };
  return (
    <button type="button" className={styles.page} data-leaving={isLeaving || undefined} onClick={leave}>
      <span className={styles.middle}>
        <img src={picture('groups/introducing')} alt="Introducing" />
        <img src={picture('groups/spotlight')} alt="Spotlight" />
        <span className={styles.text}>
          Showcase your amazing drawings
          <br />
          to the world with Spotlight
        </span>
      </span>
      <span className={styles.hint}>Tap to close</span>
    </button>
  );
}
