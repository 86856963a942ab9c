import { type ButtonRole, candyStyle } from '../buttons/candy';
import candy from '../buttons/candy.module.css';
import { SoundButton } from '../buttons/SoundButton';
import { FitText } from '../frame/FitText';
import styles from './popup.module.css';
import { useCloseAnd } from './useClose';

interface PopupButtonProps {
  readonly label: string;
  readonly color: ButtonRole;
  /** CSS lengths. */
  readonly width: string;
  readonly height?: string;
  readonly instant?: boolean;
  readonly closes: boolean;
  readonly onTap?: () => unknown;
}

export function PopupButton({ label, color, width, height, closes, instant, onTap }: PopupButtonProps) {
  const closeAnd = useCloseAnd();
  return (
    <SoundButton
      className={`${candy.candy} ${styles.button}`}
      style={{ ...candyStyle(color), width, height }}
      instant={instant}
      onTap={closes ? closeAnd(onTap) : onTap}
    >
      <FitText>{label}</FitText>
    </SoundButton>
  );
}
