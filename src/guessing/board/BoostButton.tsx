import type { CSSProperties } from 'react';
import { type Boost, boosts } from '../../records/boosts';
import type { SoundName } from '../../registry/contracts/AudioService';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { picture } from '../../ui/pictures/picture';
import styles from './BoostButton.module.css';

interface BoostButtonProps {
  readonly kind: Boost;
  readonly onTap: () => void;
  /** How many the player owns. With 0 the price shows. */
  readonly count: number;
  /** The boost is free here, so neither count nor price shows. */
  readonly free?: boolean;
  /** How many letters it removes. */
  readonly removes?: number;
  readonly sound?: SoundName | '';
  readonly className?: string;
}

export function BoostButton({
  kind,
  onTap,
  count,
  free = false,
  removes = 0,
  sound,
  className = '',
}: BoostButtonProps) {
  const { name, price, colors } = boosts[kind];
  const isOwned = free || count > 0;
  const worth = free ? 'free' : isOwned ? `${count} left` : `${price} coins`;
  return (
    <SoundButton
      label={`${name}, ${worth}`}
      onTap={onTap}
      sound={sound ?? boosts[kind].sound}
      className={`${styles.boost} ${className}`}
      style={
        {
          '--top': colors.top,
          '--middle': colors.middle,
          '--bottom': colors.bottom,
          '--edge': colors.edge,
          '--tag': colors.tag,
        } as CSSProperties
      }
    >
      <img src={picture(`boost_${kind}_icn`)} alt="" className={styles.icon} />
      {isOwned && removes > 0 && <span className={styles.removes} data-text={`−${removes}`} />}
      {isOwned && !free && <span className={styles.count}>{count}</span>}
      {!isOwned && (
        <span className={styles.price}>
          {price}
          <img src={picture('coin_icn')} alt="" />
        </span>
      )}
    </SoundButton>
  );
}
