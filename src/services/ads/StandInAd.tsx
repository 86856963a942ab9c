import { useEffect, useEffectEvent, useState } from 'react';
import type { W2EAdPlacement } from '../../records/tracking';
import { delayed } from '../../state/waits';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { appNavigator } from '../../ui/navigation/Navigator';
import { openOverlay } from '../../ui/overlays/overlays';
import { picture } from '../../ui/pictures/picture';
import { pluralize } from '../../ui/text';
import { freeCoins } from './freeCoins';
import styles from './StandInAd.module.css';
import { WonCoins } from './WonCoins';

const napSeconds = 5;

const prizes: Readonly<Record<W2EAdPlacement, string>> = {
  shopCoinsW2E: `${freeCoins} coins`,
  guessGiveUpW2E: 'A hint',
  specialWordsW2E: 'Your word',
};

/** Pictures to trace share a placement with hints. */
const prizeOf = (placement: W2EAdPlacement) =>
  appNavigator.isOnTop('/inspirationStore') ? 'Your picture' : prizes[placement];

/**
 * Shows a few quiet seconds in place of a video. Returns true as soon as they are over, false if the player leaves
 * before.
 */
export function showStandInAd(placement: W2EAdPlacement): Promise<boolean> {
  return new Promise((resolve) => {
    const spot = openOverlay(
      (overlay) => (
        <StandInAd
          placement={placement}
          onEarned={() => {
            resolve(true);
            // Coins are celebrated here; other rewards where they are used.
            if (placement !== 'shopCoinsW2E') overlay.close();
          }}
          onClose={() => overlay.close()}
        />
      ),
      { over: 'app' },
    );
    void spot.closed.then(() => resolve(false));
  });
}

interface StandInAdProps {
  readonly placement: W2EAdPlacement;
  readonly onEarned: () => void;
  readonly onClose: () => void;
}

function StandInAd({ placement, onEarned, onClose }: StandInAdProps) {
  const [left, setLeft] = useState(napSeconds);
  const earn = useEffectEvent(onEarned);
  useEffect(() => {
    if (left === 0) return earn();
    return delayed(1000, () => setLeft(left - 1));
  }, [left]);

  if (left === 0) return placement === 'shopCoinsW2E' ? <WonCoins onClose={onClose} /> : null;
  return (
    <div className={styles.night} style={{ backgroundImage: `url("${picture('background')}")` }}>
      <SoundButton className={styles.leave} onTap={onClose}>
        <img src={picture('btn_popup_close')} alt="" />
        Leave
      </SoundButton>
      <div className={styles.clock} role="timer" aria-label={`${left} ${pluralize('second', left)}`}>
        <svg viewBox="0 0 64 64" aria-hidden="true">
          <circle cx="32" cy="32" r="26" />
          <circle cx="32" cy="32" r="26" pathLength="1" style={{ animationDuration: `${napSeconds}s` }} />
        </svg>
        <b>{left}</b>
      </div>
      <img className={styles.moon} src={picture('quiet_moon')} alt="" />
      <h1>Shh ... Pencilo is napping</h1>
      <p className={styles.prize}>
        {placement === 'shopCoinsW2E' && <img src={picture('coin_icn')} alt="" />}
        {prizeOf(placement)} in {left} {pluralize('second', left)}
      </p>
    </div>
  );
}
