import { useEffect, useRef, useState } from 'react';
import type { W2EAdPlacement } from '../../records/tracking';
import { delayed } from '../../state/waits';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { HeaderCoinBalance } from '../../ui/coins/HeaderCoinBalance';
import { SpinningLight } from '../../ui/decorations/SpinningLight';
import { flyIn } from '../../ui/motion/flyIn';
import { appNavigator } from '../../ui/navigation/Navigator';
import { openOverlay } from '../../ui/overlays/overlays';
import { picture } from '../../ui/pictures/picture';
import { playSound } from '../../ui/playSound';
import { freeCoins } from './freeCoins';
import styles from './StandInAd.module.css';

const napSeconds = 5;
/** After that the coins speak for themselves. */
const rewardTime = 4000;

const prizes: Readonly<Record<W2EAdPlacement, string>> = {
  shopCoinsW2E: `${freeCoins} coins`,
  guessGiveUpW2E: 'A hint',
  specialWordsW2E: 'Your word',
};

/** Pictures to trace are earned at the same place as hints. */
const prizeOf = (placement: W2EAdPlacement) =>
  appNavigator.isOnTop('/inspirationStore') ? 'Your picture' : prizes[placement];

/** A few quiet seconds that earn what a video would. True as soon as they are over; false for who leaves before. */
export function showStandInAd(placement: W2EAdPlacement): Promise<boolean> {
  return new Promise((resolve) => {
    const spot = openOverlay(
      (overlay) => (
        <StandInAd
          placement={placement}
          onEarned={() => {
            resolve(true);
            // Coins are celebrated here, the others where they are used.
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

interface QuietSpotProps {
  readonly placement: W2EAdPlacement;
  readonly onEarned: () => void;
  readonly onClose: () => void;
}

function StandInAd({ placement, onEarned, onClose }: QuietSpotProps) {
  const [left, setLeft] = useState(napSeconds);
  const latest = useRef(onEarned);
  latest.current = onEarned;
  useEffect(() => {
    if (left === 0) return latest.current();
    return delayed(1000, () => setLeft(left - 1));
  }, [left]);

  if (left === 0) return placement === 'shopCoinsW2E' ? <Coins onClose={onClose} /> : null;
  return (
    <div className={styles.night} style={{ backgroundImage: `url("${picture('background')}")` }}>
      <SoundButton className={styles.leave} onTap={onClose}>
        <img src={picture('btn_popup_close')} alt="" />
        Leave
      </SoundButton>
      <div className={styles.clock} role="timer" aria-label={`${left} seconds`}>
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
        {prizeOf(placement)} in {left} {left === 1 ? 'second' : 'seconds'}
      </p>
    </div>
  );
}

/** The coins are the player's already; here they fly into the balance. */
function Coins({ onClose }: { onClose: () => void }) {
  const pile = useRef<HTMLImageElement>(null);
  const balance = useRef<HTMLImageElement>(null);
  const close = useRef(onClose);
  close.current = onClose;
  useEffect(() => {
    playSound('audio/chest_down.mp3');
    return delayed(
      500,
      () =>
        void flyIn({
          from: pile,
          to: balance,
          amount: 8,
          icon: picture('coin_icn'),
          onArrive: () => playSound('audio/coin_hit.mp3', -1),
        }),
    );
  }, []);
  useEffect(() => delayed(rewardTime, () => close.current()), []);
  return (
    <div className={styles.morning}>
      <div className={styles.light}>
        <SpinningLight />
      </div>
      <div className={styles.balance}>
        <HeaderCoinBalance tappable={false} coin={balance} />
      </div>
      <img ref={pile} className={styles.pile} src={picture('coin_stack_small')} alt="" />
      <strong>+{freeCoins}</strong>
      <h1>Good morning! {freeCoins} free coins</h1>
      <DepthButton label="OKAY" width={250} height={47} fontSize={23} onTap={onClose} />
      <img className={styles.pencilo} src={picture('pencilo')} alt="" />
    </div>
  );
}
