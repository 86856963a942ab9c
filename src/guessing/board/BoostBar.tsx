import { Capacitor } from '@capacitor/core';
import { type Boost, boostNames } from '../../records/boosts';
import type { PowerupCounts } from '../../records/PowerupCounts';
import { usePaidTap } from '../../ui/buttons/usePaidTap';
import { showToast } from '../../ui/overlays/toasts';
import { picture } from '../../ui/pictures/picture';
import type { BoardStage } from './BoardStage';
import styles from './BoostBar.module.css';
import { BoostButton } from './BoostButton';
import { boostEffects } from './boostEffects';
import { useBoard } from './usePlace';

export interface BoostActions {
  /** Called only if the boost has an effect. */
  readonly onBoost: (boost: Boost) => void;
}

interface BoostBarProps extends BoostActions {
  readonly stage: BoardStage;
  /** How many boosts the player owns. The bar stays empty until that is known. */
  readonly owned: PowerupCounts | undefined;
  readonly tablet?: boolean;
}

/** On a phone one row under the letters; on a tablet on both sides of them. */
export function BoostBar({ stage, owned, tablet = false, onBoost }: BoostBarProps) {
  if (!owned) return null;
  const [first, ...others] = boostNames.map((boost) => (
    <BoardBoost key={boost} count={owned[boost]} {...{ boost, stage, tablet, onBoost }} />
  ));
  return tablet ? (
    <div className={styles.sides} data-platform={Capacitor.getPlatform()}>
      {first}
      <div className={styles.stack}>{others}</div>
    </div>
  ) : (
    <div className={styles.row}>
      {first}
      {others}
    </div>
  );
}

interface BoardBoostProps extends BoostActions {
  readonly boost: Boost;
  readonly stage: BoardStage;
  readonly count: number;
  readonly tablet: boolean;
}

function BoardBoost({ boost, stage, count, tablet, onBoost }: BoardBoostProps) {
  const refusal = useBoard(stage, (board) => boostEffects[boost].refusal?.(board));
  const letters = useBoard(stage, (board) => boostEffects[boost].removes?.(board) ?? 0);
  const use = usePaidTap(() => onBoost(boost));
  if (!refusal) return <BoostButton kind={boost} count={count} removes={letters} onTap={use} />;
  const explain = () =>
    showToast(refusal, {
      background: '#0c59c6',
      textColor: '#fff',
      icon: <img src={picture(`boost_${boost}_icn`)} alt="" />,
    });
  return (
    <BoostButton
      kind={boost}
      count={count}
      sound=""
      onTap={explain}
      className={tablet ? '' : styles.useless}
    />
  );
}
