import { useEffect, useRef } from 'react';
import type { Argb } from '../../records/DrawingCommand';
import type { OwnedColor } from '../../records/PlayerInventory';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { ColorSwatch, hexColor } from '../../ui/colors/ColorSwatch';
import styles from './DrawingToolPanel.module.css';

interface PlainPaletteProps {
  readonly colors: readonly OwnedColor[];
  readonly selected: Argb;
  readonly onColorSelected: (index: number, color: Argb) => unknown;
}

/** A row of colours without any for sale. */
export function PlainPalette({ colors, selected, onColorSelected }: PlainPaletteProps) {
  const row = useRef<HTMLDivElement>(null);
  useEffect(() => {
    row.current
      ?.querySelector('[aria-pressed="true"]')
      ?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }, []);
  return (
    <div ref={row} className={styles.colors}>
      {colors.map(({ color }, index) => (
        <SoundButton
          key={color}
          label={`Color ${hexColor(color)}`}
          pressed={color === selected}
          instant
          className={styles.cell}
          onTap={() => onColorSelected(index, color)}
        >
          <ColorSwatch color={color} />
        </SoundButton>
      ))}
    </div>
  );
}
