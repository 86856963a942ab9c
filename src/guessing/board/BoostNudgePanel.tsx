import { DepthButton } from '../../ui/buttons/DepthButton';
import { LongText } from '../../ui/frame/LongText';
import styles from './BoostNudgePanel.module.css';

/** Points out the boosts to a player who is stuck. */
export function BoostNudgePanel({ onTap }: { readonly onTap: () => void }) {
  return (
    <div className={styles.panel}>
      <p className={styles.text}>
        <LongText>Use BOOSTS if you want to reveal a letter</LongText>
      </p>
      <DepthButton label="OKAY" onTap={onTap} width="100%" height={36} fontSize={18} />
    </div>
  );
}
