import { useState } from 'react';
import { type PowerUp, powerUpPrices } from '../../guessing/board/powerUps';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { useInventory } from '../../ui/coins/useInventory';
import { type PictureName, picture } from '../../ui/pictures/picture';
import { canWatchForCoins, freeCoins, watchForCoins } from './freeCoins';
import styles from './ShopScreen.module.css';

const boosts: readonly {
  readonly kind: PowerUp;
  readonly name: string;
  readonly icon: PictureName;
  readonly effect: string;
}[] = [
  {
    kind: 'hint',
    name: 'Hint',
    icon: 'shop_hint_icn_large',
    effect: 'Puts one right letter into its place.',
  },
  {
    kind: 'bomb',
    name: 'Bomb',
    icon: 'shop_bomb_icn_large',
    effect: 'Clears letters that the word doesn’t need.',
  },
  {
    kind: 'bullseye',
    name: 'Bullseye',
    icon: 'shop_bullseye_icn_large',
    effect: 'Shows the letter of the place that you pick.',
  },
];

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
        {boosts.map(({ kind, name, icon, effect }) => {
          const count = Math.max(powerups[kind], 0);
          return (
            <article key={kind} className={styles.boost}>
              <img src={picture(icon)} alt="" />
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
                    {powerUpPrices[kind]} <img src={picture('shop_coin_icn')} alt="coins" />
                  </span>
                )}
              </div>
            </article>
          );
        })}
        <p className={styles.note}>
          Use boosts while you guess. When one has run out, coins take its place: {powerUpPrices.hint} for a
          hint, {powerUpPrices.bomb} for a bomb, {powerUpPrices.bullseye} for a bullseye.
        </p>
      </section>
    </>
  );
}
