import { useCloseAnd } from '../overlays/useClose';
import { picture } from '../pictures/picture';
import styles from './PopupCloseButton.module.css';
import { SoundButton } from './SoundButton';

interface PopupCloseButtonProps {
  /** Called after the popup has closed, so that a screen it opens stands above the page and not above the popup. */
  readonly onClose?: () => unknown;
  readonly className?: string;
}

/** Closes the popup, sheet or page that it is part of. Sits in the upper right corner by default. */
export function PopupCloseButton({ onClose, className = '' }: PopupCloseButtonProps) {
  const closeAnd = useCloseAnd();
  return (
    <SoundButton label="Close" className={`${styles.button} ${className}`} onTap={closeAnd(onClose)}>
      <img src={picture('btn_popup_close')} alt="" />
    </SoundButton>
  );
}
