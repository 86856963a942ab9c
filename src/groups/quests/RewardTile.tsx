import type { ReactNode, Ref } from 'react';
import { type Boost, boostsFrom } from '../../records/boosts';
import type { RewardContents } from '../../records/RewardContents';
import { ColorSwatch } from '../../ui/colors/ColorSwatch';
import { colorRows } from '../../ui/colors/colorRows';
import { picture } from '../../ui/pictures/picture';
import { pluralize } from '../../ui/text';
import styles from './RewardTile.module.css';

const boosts = boostsFrom('bomb', 'bullseye');

/** All boosts share a tile. The excluded parts are never in a group's reward. */
export type TileKind = 'boosts' | Exclude<keyof RewardContents, Boost | 'colors' | 'badge' | 'title'>;

const faces: Readonly<Record<TileKind, (reward: RewardContents) => ReactNode>> = {
  boosts: (reward) => (
    <span className={styles.boosts}>
      {boosts
        .filter((boost) => reward[boost] > 0)
        .map((boost) => (
          <span key={boost}>
            <img src={picture(`shop_${boost}_icn_large`)} alt={boost} />
            {reward[boost]}
          </span>
        ))}
    </span>
  ),
  coin: ({ coin }) => (
    <>
      <img src={picture('coin_stack_small')} alt="" />
      {coin} Coins
    </>
  ),
  colorPack: ({ colorPack }) => (
    <>
      <span className={styles.colors}>
        {colorRows(colorPack?.colors ?? [], 3).map((row, index) => (
          <span key={index === 0 ? 'first' : 'second'}>
            {row.map((color) => (
              <ColorSwatch key={color} color={color} size={21} />
            ))}
          </span>
        ))}
      </span>
      {colorPack?.drawings} {pluralize('Drawing', colorPack?.drawings ?? 0)}
    </>
  ),
  xp: ({ xp }) => (
    <>
      <img src={picture('xp_icn')} alt="" />
      {xp} XP
    </>
  ),
};

export function tilesOf({ coin, xp, colorPack, ...counts }: RewardContents): readonly TileKind[] {
  const has: Readonly<Record<TileKind, boolean>> = {
    boosts: boosts.some((boost) => counts[boost] > 0),
    coin: coin > 0,
    colorPack: (colorPack?.colors.length ?? 0) > 0,
    xp: xp > 0,
  };
  return (Object.keys(has) as TileKind[]).filter((kind) => has[kind]);
}

interface RewardTileProps {
  readonly kind: TileKind;
  readonly reward: RewardContents;
  readonly ref: Ref<HTMLDivElement>;
}

export const RewardTile = ({ kind, reward, ref }: RewardTileProps) => (
  <div ref={ref} className={styles.tile}>
    {faces[kind](reward)}
  </div>
);
