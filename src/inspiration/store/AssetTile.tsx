import type { InspirationAsset } from '../../records/InspirationAsset';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { FitText } from '../../ui/frame/FitText';
import { type PictureName, picture } from '../../ui/pictures/picture';
import { inspirationImageUrl } from '../inspirationPicture';
import styles from './store.module.css';

interface AssetTileProps {
  readonly asset: InspirationAsset;
  readonly onTap: (asset: InspirationAsset) => void;
  readonly showsPrice?: boolean;
  readonly showsDifficulty?: boolean;
}

const difficultyNames = { easy: 'Easy', medium: 'Medium', hard: 'Hard', unknown: 'Easy' } as const;

/** A picture with its price and its difficulty. */
export function AssetTile({ asset, onTap, showsPrice = true, showsDifficulty = true }: AssetTileProps) {
  return (
    <SoundButton className={styles.tile} onTap={() => onTap(asset)}>
      <span className={styles.picture}>
        <img src={inspirationImageUrl(asset)} alt={asset.word.toLowerCase()} loading="lazy" />
      </span>
      <span className={styles.foot}>
        {showsPrice ? <PriceTag asset={asset} /> : <i />}
        {showsDifficulty && (
          <span className={styles.difficulty}>
            <FitText>{difficultyNames[asset.difficulty]}</FitText>
          </span>
        )}
      </span>
    </SoundButton>
  );
}

const icons: Readonly<Record<InspirationAsset['costType'], PictureName>> = {
  free: 'inspiration/free_icon',
  coin: 'inspiration/price_icn',
  w2e: 'inspiration/video_icon',
};

export function PriceTag({ asset: { costType, cost } }: { readonly asset: InspirationAsset }) {
  const text = { free: 'FREE', coin: String(cost), w2e: 'WATCH' }[costType];
  return (
    <span className={styles.price}>
      <img src={picture(icons[costType])} alt={costType === 'coin' ? 'Coins:' : ''} />
      {text}
    </span>
  );
}
