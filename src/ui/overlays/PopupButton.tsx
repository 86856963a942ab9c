import { type ButtonRole, candyStyle } from '../buttons/candy';
import candy from '../buttons/candy.module.css';
import { SoundButton } from '../buttons/SoundButton';
import styles from './popup.module.css';
import { useClose } from './useClose';

interface PopupButtonProps {
  readonly label: string;
  readonly color: ButtonRole;
  /** CSS lengths. */
  readonly width: string;
  readonly height?: string;
  readonly closes: boolean;
  readonly onTap?: () => unknown;
}

/** Closes its popup first, so that what the action opens stands above the page below. */
export function PopupButton({ label, color, width, height, closes, onTap }: PopupButtonProps) {
  const close = useClose();
  return (
    <SoundButton
      className={`${candy.candy} ${styles.button}`}
      style={{ ...candyStyle(color), width, height }}
      onTap={() => {
        if (closes) close();
        return onTap?.();
      }}
    >
      {label}
    </SoundButton>
  );
}
