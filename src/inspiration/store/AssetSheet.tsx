import type { InspirationAsset } from '../../records/InspirationAsset';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { useCover } from '../../ui/overlays/useCover';
import { inspirationImageUrl } from '../inspirationPicture';
import { PriceTag } from './AssetTile';
import styles from './store.module.css';

interface AssetSheetProps {
  readonly asset: InspirationAsset;
  readonly onAdd: () => void;
  readonly onCancel: () => void;
}

/** Shows one large picture with a button to take it. */
export function AssetSheet({ asset, onAdd, onCancel }: AssetSheetProps) {
  return (
    <section ref={useCover()} className={styles.sheet} aria-label={asset.word.toLowerCase()}>
      <div className={styles.large}>
        <img src={inspirationImageUrl(asset)} alt="" />
      </div>
      <div className={styles.facts}>
        <b className={styles.word}>{asset.word.toLowerCase()}</b>
        <b data-difficulty={asset.difficulty}>{asset.difficulty}</b>
        <PriceTag asset={asset} />
      </div>
      <DepthButton label="ADD" width={320} height={48} fontSize={22} onTap={onAdd} />
      <SoundButton className={styles.cancel} onTap={onCancel}>
        Cancel
      </SoundButton>
    </section>
  );
}
