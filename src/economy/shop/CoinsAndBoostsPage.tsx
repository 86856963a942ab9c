import { useState } from 'react';
import { boosts, boostsFrom } from '../../records/boosts';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { useInventory } from '../../ui/coins/useInventory';
import { picture } from '../../ui/pictures/picture';
import { canWatchForCoins, freeCoins, watchForCoins } from './freeCoins';
import styles from './ShopScreen.module.css';

const shownBoosts = boostsFrom('hint', 'bomb');
const prices = shownBoosts.map((boost) => `${boosts[boost].price} for a ${boosts[boost].name.toLowerCase()}`);

/** What the player owns, what it does, and where more of it comes from. */
export function CoinsAndBoostsPage() {
  const { coins, powerups } = useInventory();
  const [offersVideo, setOffersVideo] = useState(canWatchForCoins);
  const watch = async () => {
    setOffersVideo(false);
    await watchForCoins();
    setOffersVideo(canWatchForCoins());
  };
  return (
    <>
      <img className={styles.peek} src={picture('pencilo')} alt="" />
      <section className={styles.packs}>
        <h2>Your Coins</h2>
        <div className={styles.purse}>
          <img src={picture('coin_stack_small')} alt="" />
          <div>
            <strong>{Math.max(coins, 0)} coins</strong>
            <p>Every word you guess brings coins, and every new level a whole stack.</p>
          </div>
        </div>
      </section>
      {offersVideo && (
        <section className={styles.video}>
          <img src={picture('w2e_coins_img')} alt="" />
          <p>Watch a short video to earn {freeCoins} free coins</p>
          <DepthButton label="Watch" width={90} height={36} fontSize={16} onTap={watch} />
        </section>
      )}
      <section className={styles.packs}>
        <h2>Your Boosts</h2>
        {shownBoosts.map((boost) => {
          const { name, effect, price } = boosts[boost];
          const count = Math.max(powerups[boost], 0);
          return (
            <article key={boost} className={styles.boost}>
              <img src={picture(`shop_${boost}_icn_large`)} alt="" />
              <div>
                <h3>{name}</h3>
                <p>{effect}</p>
              </div>
              <div className={styles.owned}>
                <b>{count}</b>
                {count > 0 ? (
                  'left'
                ) : (
                  <span className={styles.cost}>
                    {price} <img src={picture('shop_coin_icn')} alt="coins" />
                  </span>
                )}
              </div>
            </article>
          );
        })}
        <p className={styles.note}>
          Use boosts while you guess. When one has run out, coins take its place: {prices.join(', ')}.
        </p>
      </section>
    </>
  );
}
