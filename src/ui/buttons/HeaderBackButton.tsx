import { appNavigator } from '../navigation/Navigator';
import { picture } from '../pictures/picture';
import styles from './HeaderBackButton.module.css';
import { SoundButton } from './SoundButton';

/** The arrow at the left of a header. Without `onTap` it does the same as the phone's back button. */
export function HeaderBackButton({ onTap, className = '' }: { onTap?: () => unknown; className?: string }) {
  return (
    <SoundButton
      label="Back"
      className={`${styles.button} ${className}`}
      onTap={onTap ?? (() => appNavigator.back())}
    >
      <img src={picture('back_button')} alt="" />
    </SoundButton>
  );
}
