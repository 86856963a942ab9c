import type { BoardStage } from './BoardStage';
import styles from './BoostBar.module.css';
import { BoostButton } from './BoostButton';
import { hasLettersToRemove, type PowerUp } from './powerUps';
import { useBoard } from './usePlace';

export interface BoostActions {
  readonly onHint: () => void;
  readonly onBullseye: () => void;
  readonly onBomb: () => void;
}

interface BoostBarProps extends BoostActions {
  readonly stage: BoardStage;
  /** How many the player owns; nothing shows until that is known. */
  readonly owned: Readonly<Record<PowerUp, number>> | undefined;
  readonly tablet?: boolean;
}

/** On a phone one row under the letters; on a tablet on both sides of them. */
export function BoostBar({ stage, owned, tablet = false, onHint, onBullseye, onBomb }: BoostBarProps) {
  const canBomb = hasLettersToRemove(useBoard(stage));
  if (!owned) return null;
  const hint = <BoostButton kind="hint" count={owned.hint} sound="audio/boost_hint.mp3" onTap={onHint} />;
  const bullseye = (
    <BoostButton kind="bullseye" count={owned.bullseye} sound="audio/boost_hint.mp3" onTap={onBullseye} />
  );
  const bomb = (
    <BoostButton
      kind="bomb"
      count={owned.bomb}
      sound={canBomb ? 'audio/boost_bomb.mp3' : ''}
      onTap={onBomb}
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
