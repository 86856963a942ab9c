import type { ShopPack } from '../../records/ShopPack';
import { ShopPackService } from '../../registry/contracts/ShopPackService';
import { service } from '../../registry/services';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { ColorSwatch } from '../../ui/colors/ColorSwatch';
import { LoadingSpinner } from '../../ui/loading/LoadingSpinner';
import { picture } from '../../ui/pictures/picture';
import { AddedBadge, CoinPriceButton } from '../CoinPriceButton';
import type { ShopState } from './ShopBloc';
import styles from './ShopScreen.module.css';

interface ColorsTabPageProps {
  readonly state: ShopState;
  readonly onBuy: (pack: ShopPack) => void;
  readonly onRetry: () => void;
}

export function ColorsTabPage({ state: { stock, addedPackIds }, onBuy, onRetry }: ColorsTabPageProps) {
  if (stock === 'loading') return <LoadingSpinner />;
  if (stock === 'failed') {
    return (
      <div className={styles.failed}>
        <p>The colors could not be loaded.</p>
        <DepthButton label="Try Again" width={160} onTap={onRetry} />
      </div>
    );
  }
  const { basicColorPacks, advancedColorPacks } = service(ShopPackService);
  const sections = {
    'Basic Colors': basicColorPacks.filter(({ count }) => count >= 1),
    'Advanced Colors': advancedColorPacks,
  };
  return (
    <>
      <img className={styles.peek} src={picture('pencilo')} alt="" />
      {Object.entries(sections).map(
        ([title, packs]) =>
          packs.length > 0 && (
            <section key={title} className={styles.packs}>
              <h2>{title}</h2>
              {packs.map((pack) => (
                <ColorPackCard
                  key={pack.id}
                  pack={pack}
                  added={addedPackIds.includes(pack.id)}
                  onBuy={() => onBuy(pack)}
                />
              ))}
            </section>
          ),
      )}
    </>
  );
}

interface ColorPackCardProps {
  readonly pack: ShopPack;
  readonly added: boolean;
  readonly onBuy: () => void;
}

function ColorPackCard({ pack, added, onBuy }: ColorPackCardProps) {
  return (
    <article className={styles.pack}>
      <div className={styles.colors}>
        <h3>{pack.title}</h3>
        <div className={styles.swatches}>
          {pack.colorCodes.map((color) => (
            <ColorSwatch key={color} color={color} size={35} />
          ))}
        </div>
      </div>
      <div className={styles.offer}>
        {pack.count} Drawings
        {added ? (
          <AddedBadge />
        ) : (
          <CoinPriceButton price={Math.trunc(pack.price)} what={pack.title} onTap={onBuy} />
        )}
      </div>
    </article>
  );
}
