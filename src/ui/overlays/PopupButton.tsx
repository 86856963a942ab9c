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

/**
 * Closes its popup before the action runs, so that what the action opens lies above the page and not above the popup.
 */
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
