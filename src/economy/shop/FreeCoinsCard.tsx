import { useState } from 'react';
import { AdService } from '../../registry/contracts/AdService';
import { service } from '../../registry/services';
import { freeCoins } from '../../services/ads/freeCoins';
import { twoDigits } from '../../state/calendar';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { picture } from '../../ui/pictures/picture';
import { useCountdown, wholeSeconds } from '../../ui/useCountdown';
import styles from './CoinsAndBoostsPage.module.css';
import { nextFreeCoins, requestFreeCoins } from './freeCoins';

const minutes = (seconds: number) => `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`;

/**
 * Offers coins for watching a video. Renders nothing where there are no ads. `nudges` increases when the player asks
 * for coins.
 */
export function FreeCoinsCard({ nudges }: { nudges: number }) {
  const ads = service(AdService);
  const [next, setNext] = useState(nextFreeCoins);
  const [isBusy, setBusy] = useState(false);
  const left = useCountdown(next, wholeSeconds);
  if (!ads.offersRewards) return null;

  const watch = async () => {
    setBusy(true);
    const showNext = () => setNext(nextFreeCoins());
    await requestFreeCoins(showNext);
    showNext();
    setBusy(false);
  };
  return (
    <section key={nudges} className={styles.free} data-nudged={nudges > 0 || undefined}>
      <img src={picture('w2e_coins_img')} alt="" />
      <h2>Free Coins</h2>
      <p>Watch a short video to earn {freeCoins} free coins</p>
      {left > 0 ? (
        <DepthButton label={`Again in ${minutes(left)}`} color="secondary" width={176} disabled />
      ) : (
        <DepthButton label="Watch" width={176} disabled={isBusy} className={styles.watch} onTap={watch}>
          <b>
            +{freeCoins}
            <img src={picture('coin_icn')} alt="coins" />
          </b>
        </DepthButton>
      )}
    </section>
  );
}
