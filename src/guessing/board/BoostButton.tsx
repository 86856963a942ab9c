import type { SoundName } from '../../registry/contracts/AudioService';
import { SoundButton } from '../../ui/buttons/SoundButton';
import { picture } from '../../ui/pictures/picture';
import styles from './BoostButton.module.css';
import { type PowerUp, powerUpPrices } from './powerUps';

interface BoostButtonProps {
  readonly kind: PowerUp;
  readonly onTap: () => void;
  /** How many the player owns; without any the price shows. */
  readonly count: number;
  /** Costs nothing here, so neither count nor price shows. */
  readonly free?: boolean;
  readonly sound?: SoundName | '';
  readonly className?: string;
}

const names: Readonly<Record<PowerUp, string>> = { hint: 'Hint', bullseye: 'Bullseye', bomb: 'Bomb' };

export function BoostButton({ kind, onTap, count, free = false, sound, className = '' }: BoostButtonProps) {
  const price = powerUpPrices[kind];
  const isOwned = free || count > 0;
  const worth = free ? 'free' : isOwned ? `${count} left` : `${price} coins`;
  return (
    <SoundButton
      label={`${names[kind]}, ${worth}`}
      onTap={onTap}
      sound={sound}
      className={`${styles.boost} ${styles[kind]} ${className}`}
    >
      <img src={picture(`boost_${kind}_icn`)} alt="" className={styles.icon} />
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
