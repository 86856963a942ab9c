import type { CSSProperties } from 'react';
import { useClose } from '../overlays/useClose';
import { picture } from '../pictures/picture';
import styles from './PopupCloseButton.module.css';
import { SoundButton } from './SoundButton';

interface PopupCloseButtonProps {
  /** Runs when the popup is closed already, so a screen that it opens stands above the one below. */
  readonly onClose?: () => unknown;
  readonly className?: string;
  readonly style?: CSSProperties;
}

/** Closes the popup, sheet or page that it stands in. By default in the upper right corner. */
export function PopupCloseButton({ onClose, className = '', style }: PopupCloseButtonProps) {
  const close = useClose();
  return (
    <SoundButton
      label="Close"
      className={`${styles.button} ${className}`}
      style={style}
      onTap={() => {
        close();
        return onClose?.();
      }}
    >
      <img src={picture('btn_popup_close')} alt="" />
    </SoundButton>
  );
}
