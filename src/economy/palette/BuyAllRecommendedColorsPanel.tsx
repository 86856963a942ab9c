import { ShopPackService } from '../../registry/contracts/ShopPackService';
import { service } from '../../registry/services';
import { ColorSwatch } from '../../ui/colors/ColorSwatch';
import { AddedBadge, CoinPriceButton } from '../CoinPriceButton';
import styles from './ColorSheet.module.css';

interface BuyAllPanelProps {
  readonly colors: readonly number[];
  readonly word: string;
  readonly purchased: boolean;
  readonly onBuy: () => void;
}

export function BuyAllRecommendedColorsPanel({ colors, word, purchased, onBuy }: BuyAllPanelProps) {
  const shop = service(ShopPackService);
  return (
    <>
      <h3 className={styles.allTitle}>
        All Recommended Colors for <b>{word}</b>
      </h3>
      <div className={styles.all}>
        <ul>
          {colors.map((color) => (
            <li key={color}>
              <ColorSwatch color={color} />
              {shop.colorInfo(color).name}
            </li>
          ))}
        </ul>
        <div className={styles.offer}>
          1 Drawing
          {purchased ? (
            <AddedBadge />
          ) : (
            <CoinPriceButton price={shop.recommendedBundlePrice(colors)} what="all colors" onTap={onBuy} />
          )}
        </div>
      </div>
    </>
  );
}
