import type { ReactNode } from 'react';
import { ShopPackService } from '../../registry/contracts/ShopPackService';
import { service } from '../../registry/services';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { ColorSwatch } from '../../ui/colors/ColorSwatch';
import { picture } from '../../ui/pictures/picture';
import styles from './ColorPalette.module.css';

interface PaletteColorCellProps {
  readonly color: number;
  readonly selected: boolean;
  /** Draws a new player's attention to the colour. */
  readonly pulsing?: boolean;
  readonly forSale?: boolean;
  readonly onTap: () => unknown;
}

export function PaletteColorCell({ color, selected, pulsing, forSale, onTap }: PaletteColorCellProps) {
  const { name } = service(ShopPackService).colorInfo(color);
  return (
    <SoundButton
      label={forSale ? `Buy ${name}` : name}
      pressed={selected}
      instant={!forSale}
      className={styles.cell}
      onTap={onTap}
    >
      <span className={styles.disc} data-pulsing={pulsing || undefined} />
      <ColorSwatch color={color} className={styles.paint} />
      {forSale && <img className={styles.buyLabel} src={picture('buy_label')} alt="" />}
    </SoundButton>
  );
}

/** Colours of one kind below their title. Without a title its space stays empty, so that all rows align. */
export function ColorRow({ title, children }: { title?: string; children: ReactNode }) {
  return (
    <div className={styles.row}>
      <div className={styles.title}>{title}</div>
      <div className={styles.cells}>{children}</div>
    </div>
  );
}

export const PaletteDivider = () => <div className={styles.divider} />;
