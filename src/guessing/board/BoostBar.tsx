import type { PowerupCounts } from '../../records/PlayerInventory';
import { showToast } from '../../ui/overlays/toasts';
import { picture } from '../../ui/pictures/picture';
import type { BoardStage } from './BoardStage';
import styles from './BoostBar.module.css';
import { BoostButton } from './BoostButton';
import { hasLettersToRemove } from './powerUps';
import { useBoard } from './usePlace';

export interface BoostActions {
  readonly onHint: () => void;
  readonly onBullseye: () => void;
  /** Only while there are letters to remove. */
  readonly onBomb: () => void;
}

interface BoostBarProps extends BoostActions {
  readonly stage: BoardStage;
  /** How many the player owns; nothing shows until that is known. */
  readonly owned: PowerupCounts | undefined;
  readonly tablet?: boolean;
}

/** On a phone one row under the letters; on a tablet on both sides of them. */
export function BoostBar({ stage, owned, tablet = false, onHint, onBullseye, onBomb }: BoostBarProps) {
  const canBomb = useBoard(stage, hasLettersToRemove);
  if (!owned) return null;
  const explain = () =>
    showToast('No more letters to remove!', {
      background: '#0c59c6',
      textColor: '#fff',
      icon: <img src={picture('boost_bomb_icn')} alt="" className={styles.icon} />,
    });
  const hint = <BoostButton kind="hint" count={owned.hint} sound="audio/boost_hint.mp3" onTap={onHint} />;
  const bullseye = (
    <BoostButton kind="bullseye" count={owned.bullseye} sound="audio/boost_hint.mp3" onTap={onBullseye} />
  );
  const bomb = (
    <BoostButton
      kind="bomb"
      count={owned.bomb}
      sound={canBomb ? 'audio/boost_bomb.mp3' : ''}
      onTap={canBomb ? onBomb : explain}
      className={canBomb || tablet ? '' : styles.useless}
    />
  );
  return tablet ? (
    <div className={styles.sides}>
      {hint}
      <div className={styles.stack}>
        {bullseye}
        {bomb}
      </div>
    </div>
  ) : (
    <div className={styles.row}>
      {hint}
      {bullseye}
      {bomb}
    </div>
  );
}
