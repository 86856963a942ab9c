import { useEffect, useRef } from 'react';
import type { DrawingToolsBloc } from '../../drawing/tools/DrawingToolsBloc';
import { usableColors } from '../../drawing/tools/usableColors';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { service } from '../../registry/services';
import { useBloc } from '../../state/useBloc';
import { inNextFrame } from '../../state/waits';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { useInventory } from '../../ui/coins/useInventory';
import { smoothScroll } from '../../ui/motion/prefersReducedMotion';
import { useOnChange } from '../../ui/motion/useOnChange';
import { picture } from '../../ui/pictures/picture';
import { ColorRow, PaletteColorCell, PaletteDivider } from './ColorCells';
import styles from './ColorPalette.module.css';
import { openColorSheet } from './ColorSheet';
import { paletteRows } from './mergePaletteEntries';

interface ColorPaletteProps {
  readonly tools: DrawingToolsBloc;
  readonly onColorSelected: (index: number, color: number) => unknown;
  /** Colours that suit the word, as 32-bit ARGB. Empty for new players. */
  readonly recommendedColors?: Iterable<number>;
  readonly word?: string;
  /** True in the tutorial, where the chosen colour pulses and nothing is for sale. */
  readonly tutorial?: boolean;
}

/** The colour page of the drawing tools: colours that suit the word, then the player's others. */
export function ColorPalette({
  tools,
  onColorSelected,
  recommendedColors = [],
  word = '',
  tutorial = false,
}: ColorPaletteProps) {
  const { colors } = useInventory();
  const selected = useBloc(tools, ({ color }) => color);
  const suggestions = [...recommendedColors];
  const { recommended, others } = paletteRows(suggestions, colors);
  const isPlain = recommended.length === 0;
  const hasLevel = (service(OwnPlayer).currentPlayer.user.level ?? 0) >= 1;

  const choose = (color: number) => {
    const usable = usableColors(service(InventoryService).inventory.colors);
    const index = usable.findIndex((owned) => owned.color === color);
    if (index >= 0) onColorSelected(index, color);
  };
  const openSheet = (color: number, buyMode: boolean) =>
    openColorSheet({ color, buyMode, word, recommendedColors: suggestions, onColorChosen: choose });

  // Scrolls to the chosen colour, since the colour sheet can choose one that is out of sight here.
  const list = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another cell is pressed with each colour
  useEffect(
    () =>
      inNextFrame(() => {
        const chosen = list.current?.querySelector('[aria-pressed="true"]');
        chosen?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
      }),
    [selected],
  );

  // Scrolls to a colour that was just bought: at the beginning if it suits the word, otherwise at the end.
  const scrollTo = (left: number) => list.current?.scrollTo({ left, behavior: smoothScroll() });
  const ownedSuggestions = recommended.filter((entry) => entry.owned).length;
  useOnChange(ownedSuggestions, (now, before) => now > before && scrollTo(0));
  useOnChange(others.length, (now, before) => now > before && scrollTo(list.current?.scrollWidth ?? 0));

  return (
    <div className={styles.palette} data-plain={isPlain || undefined}>
      <div ref={list} className={styles.list}>
        {!isPlain && (
          <ColorRow title="Recommended Colors">
            {recommended.map(({ color, owned }) => (
              <PaletteColorCell
                key={color}
                color={color}
                selected={owned && color === selected}
                forSale={!owned}
                onTap={() => (owned ? choose(color) : openSheet(color, true))}
              />
            ))}
          </ColorRow>
        )}
        {!isPlain && others.length > 0 && <PaletteDivider />}
        <ColorRow>
          {others.map(({ color }) => (
            <PaletteColorCell
              key={color}
              color={color}
              selected={color === selected}
              pulsing={tutorial}
              onTap={() => choose(color)}
            />
          ))}
        </ColorRow>
      </div>
      {hasLevel && !tutorial && (
        <SoundButton label="My colors" className={styles.add} onTap={() => openSheet(selected, false)}>
          <img src={picture('add_color_cta')} alt="" />
        </SoundButton>
      )}
    </div>
  );
}
