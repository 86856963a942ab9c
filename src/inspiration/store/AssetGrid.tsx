import type { ReactNode } from 'react';
import type { InspirationAsset } from '../../records/InspirationAsset';
import { AssetTile } from './AssetTile';
import styles from './store.module.css';

interface AssetGridProps {
  readonly assets: readonly InspirationAsset[];
  readonly onTap: (asset: InspirationAsset) => void;
  readonly showsPrices?: boolean;
}

export function AssetGrid({ assets, onTap, showsPrices }: AssetGridProps) {
  return (
    <div className={styles.grid}>
      {assets.map((asset) => (
        <AssetTile key={asset.id} asset={asset} onTap={onTap} showsPrice={showsPrices} />
      ))}
    </div>
  );
}

export const NothingFound = ({ children = 'No Results Found!' }: { readonly children?: ReactNode }) => (
  <div className={styles.nothing}>{children}</div>
);
