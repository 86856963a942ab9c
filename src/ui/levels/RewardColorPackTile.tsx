import type { Ref } from 'react';
import type { RewardColorPack } from '../../records/RewardContents';
import { ColorSwatch } from '../colors/ColorSwatch';
import { colorRows } from '../colors/colorRows';
import { motions } from '../motion/motions';
import { Reveal, type RevealHandle } from '../motion/Reveal';
import { leap } from './BadgeTile';
import { colorPackTexts } from './colorPackTexts';
import styles from './RewardColorPackTile.module.css';

interface RewardColorPackTileProps {
  readonly pack: RewardColorPack;
  /** True if a label above already says what it is; the title is then the pack's name. */
  readonly isLabelled?: boolean;
  /** Lets a celebration show the colours and the texts separately. */
  readonly swatches: Ref<RevealHandle>;
  readonly texts: Ref<RevealHandle>;
}

/** A reward of colours, with the number of drawings that they last for. */
export function RewardColorPackTile({ pack, isLabelled, swatches, texts }: RewardColorPackTileProps) {
  const { title, subtitle } = colorPackTexts(pack, isLabelled);
  return (
    <div className={styles.tile}>
      <Reveal ref={swatches} motion={leap} className={styles.swatches}>
        {colorRows(pack.colors, 2).map((row, index) => (
          <div key={index === 0 ? 'first' : 'second'} className={styles.row}>
            {row.map((color) => (
              <ColorSwatch key={color} color={color} size={50} />
            ))}
          </div>
        ))}
      </Reveal>
      <Reveal ref={texts} motion={motions.fade} className={styles.texts}>
        {title}
        <small>{subtitle}</small>
      </Reveal>
    </div>
  );
}
