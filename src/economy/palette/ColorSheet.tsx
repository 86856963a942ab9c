import { useEffect, useState } from 'react';
import { usableColors } from '../../drawing/tools/usableColors';
import { unlimitedCount } from '../../records/PlayerInventory';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { ShopPackService } from '../../registry/contracts/ShopPackService';
import { service } from '../../registry/services';
import { useBloc } from '../../state/useBloc';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { openShop } from '../../ui/coins/openShop';
import { useInventory } from '../../ui/coins/useInventory';
import { PaletteStrip } from '../../ui/colors/PaletteStrip';
import type { PaletteEntry } from '../../ui/colors/paletteEntries';
import { useHolder } from '../../ui/navigation/pageHooks';
import { SheetGrip } from '../../ui/overlays/SheetGrip';
import { showAppDialog } from '../../ui/overlays/showAppDialog';
import { useClose } from '../../ui/overlays/useClose';
import { speechBubble } from '../../ui/shapes/clipShapes';
import { BuyAllRecommendedColorsPanel } from './BuyAllRecommendedColorsPanel';
import { ColorPurchaseBloc } from './ColorPurchaseBloc';
import styles from './ColorSheet.module.css';
import { InkCelebration, OwnedColorInfoPanel, RecommendedColorBuyPanel } from './colorPanels';
import { colorsToBuy, mergePaletteEntries } from './mergePaletteEntries';

interface ColorSheetProps {
  /** The colour that is selected at first. */
  readonly color: number;
  readonly buyMode: boolean;
  readonly word: string;
  readonly recommendedColors: readonly number[];
  /** Called for every colour that is selected or bought in the sheet. */
  readonly onColorChosen: (color: number) => void;
}

/** Shows the colours one by one, and sells those that suit the word. */
export const openColorSheet = (sheet: ColorSheetProps): Promise<unknown> =>
  showAppDialog(() => <ColorSheet {...sheet} />, { barrier: 'rgb(0 0 5 / 0.75)' });

function ColorSheet({ color, buyMode, word, recommendedColors, onColorChosen }: ColorSheetProps) {
  const purchases = useHolder(() => new ColorPurchaseBloc(recommendedColors, word));
  const { bought, purchasedAll } = useBloc(purchases);
  const inventory = useInventory();
  const entries = mergePaletteEntries(recommendedColors, inventory.colors);
  const [selected, setSelected] = useState(color);
  const [previous, setPrevious] = useState<number>();
  const forSale = colorsToBuy(entries);

  const boughtColor = bought?.color;
  useEffect(() => {
    if (boughtColor !== undefined) onColorChosen(boughtColor);
  }, [boughtColor, onColorChosen]);

  const pick = (next: number) => {
    purchases.add({ type: 'ResetColorPurchaseEvent' });
    setPrevious(selected);
    setSelected(next);
    onColorChosen(next);
  };

  const close = useClose();
  const buyMore = async () => {
    const owned = () => usableColors(service(InventoryService).inventory.colors).length;
    const before = owned();
    await openShop('colors', buyMode ? forSale : [], word);
    // Closes the sheet after a purchase: the palette below it shows the new colours.
    if (owned() > before) close();
  };

  const panelOf = (shown: number) => {
    const entry = entries.find((entry) => entry.color === shown) ?? entries[0];
    if (!entry) return null;
    if (buyMode && entry.recommended && !entry.owned) {
      const onBuy = (drawings: number) =>
        purchases.add({ type: 'BuyColorEvent', color: entry.color, drawings });
      return <RecommendedColorBuyPanel color={entry.color} onBuy={onBuy} />;
    }
    return <OwnedColorInfoPanel {...describe(entry)} />;
  };

  return (
    <section className={styles.sheet} aria-label={buyMode ? 'Buy colors' : 'My colors'}>
      <SheetGrip />
      <h1>{buyMode ? 'BUY COLORS' : 'MY COLORS'}</h1>
      <div className={styles.edge}>
        <div
          className={styles.card}
          style={{ clipPath: speechBubble('calc(10 * var(--u))', 'calc(20 * var(--u))') }}
        >
          {bought ? (
            <InkCelebration name={bought.name} drawings={bought.drawings} />
          ) : (
            <>
              {previous !== undefined && previous !== selected && (
                <div key={`from ${previous}`} className={styles.leaving} inert>
                  {panelOf(previous)}
                </div>
              )}
              <div key={selected} className={styles.arriving}>
                {panelOf(selected)}
              </div>
            </>
          )}
        </div>
      </div>
      <div className={styles.colors}>
        <PaletteStrip
          entries={entries}
          recommendedFirst={buyMode}
          selectedColor={color}
          onColor={pick}
          nameOf={(color) => service(ShopPackService).colorInfo(color).name}
        />
      </div>
      <div className={styles.more}>
        {buyMode && forSale.length > 1 ? (
          <BuyAllRecommendedColorsPanel
            colors={forSale}
            word={word}
            purchased={purchasedAll}
            onBuy={() => purchases.add({ type: 'BuyAllRecommendedColorsEvent', colors: forSale })}
          />
        ) : (
          <DepthButton label="Buy More Colors" width="100%" onTap={buyMore} />
        )}
      </div>
    </section>
  );
}

function describe({ color, drawingsLeft: count, recommended }: PaletteEntry) {
  const { name } = service(ShopPackService).colorInfo(color);
  if (count === unlimitedCount) {
    return {
      name,
      recommended,
      headline: 'Free Color',
      sentence: 'You can use this color without a limit!',
    };
  }
  const isFew = count < 2;
  return {
    name,
    recommended,
    headline: `${count} ${isFew ? 'Drawing' : 'Drawings'} Left`,
    sentence: `You can use this color for ${count} more ${isFew ? 'drawing' : 'drawings'}`,
  };
}
