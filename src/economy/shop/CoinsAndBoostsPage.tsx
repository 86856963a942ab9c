import type { CSSProperties } from 'react';
import { boostNames, boosts } from '../../records/boosts';
import { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import { service } from '../../registry/services';
import { useInventory } from '../../ui/coins/useInventory';
import { FitText } from '../../ui/frame/FitText';
import { type PictureName, picture } from '../../ui/pictures/picture';
import { coinRewards } from '../../words/wordRewards';
import styles from './CoinsAndBoostsPage.module.css';
import { FreeCoinsCard } from './FreeCoinsCard';

const guessed = `${coinRewards.easy} to ${coinRewards.hard}`;
const prices = boostNames.map((boost) => `${boosts[boost].price} for a ${boosts[boost].name.toLowerCase()}`);

/** Shows ways to get coins, and the boosts that the player owns. */
export function CoinsAndBoostsPage({ nudges }: { nudges: number }) {
  const { powerups } = useInventory();
  const levels = service(LevelProgressionService);
  const level = levels.currentProgress?.level ?? 0;
  const { coin } = levels.levelRewardAt(level);
  return (
    <>
      <FreeCoinsCard nudges={nudges} />
      <section className={styles.part}>
        <h2>Your Boosts</h2>
        <div className={styles.boosts}>
          {boostNames.map((boost) => {
            const { name, effect, colors } = boosts[boost];
            const style = { '--top': colors.top, '--bottom': colors.bottom, '--edge-color': colors.edge };
            return (
              <article key={boost} style={style as CSSProperties}>
                <span className={styles.picture}>
                  <img src={picture(`shop_${boost}_icn_large`)} alt="" />
                </span>
                <h3>
                  <FitText>{name}</FitText>
                </h3>
                <p>{effect}</p>
                <b>{Math.max(powerups[boost], 0)}</b>
              </article>
            );
          })}
        </div>
        <p className={styles.note}>Ran out? Use coins instead: {prices.join(', ')}.</p>
      </section>
      <section className={styles.part}>
        <h2>More Coins</h2>
        <ul className={styles.ways}>
          <Way icon="groups/group_card_guess_icn" text="Guess a drawing" coins={guessed} />
          <Way icon="pencil_icn" text="Get your drawing guessed" coins={guessed} />
          {coin > 0 && <Way icon="xp_icn" text={`Reach Level ${level + 1}`} coins={`${coin}`} />}
        </ul>
        <p className={styles.note}>Special and daily words earn more.</p>
      </section>
    </>
  );
}

function Way({ icon, text, coins }: { icon: PictureName; text: string; coins: string }) {
  return (
    <li>
      <img src={picture(icon)} alt="" />
      {text}
      <b>
        {coins}
        <img src={picture('coin_icn')} alt="coins" />
      </b>
    </li>
  );
}
