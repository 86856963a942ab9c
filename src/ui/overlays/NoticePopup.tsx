import type { CSSProperties, ReactNode } from 'react';
import { SoundButton } from '../buttons/SoundButton';
import { picture } from '../pictures/picture';
import notice from './NoticePopup.module.css';
import { PopupButton } from './PopupButton';
import styles from './popup.module.css';

interface NoticePopupProps {
  /** Centred on the card's upper edge, usually a picture. */
  readonly topView: ReactNode;
  /** A title, or all of a short message. */
  readonly text: string;
  readonly textStyle?: CSSProperties;
  readonly message?: ReactNode;
  /** If missing, there is no button. */
  readonly buttonLabel?: string;
  readonly onButton?: () => unknown;
  readonly closeOnButton?: boolean;
  /** Design pixels; 65 % of the screen by default. */
  readonly buttonWidth?: number;
  readonly buttonHeight?: number;
  /** Shown in the row of the button, before it. */
  readonly leadingView?: ReactNode;
  readonly showCloseButton?: boolean;
  /** Called by the close button, and has to close the popup itself. */
  readonly onClose?: () => unknown;
  readonly backdropColor?: string;
}

/** A popup with one picture and a short text. Open it with `showPopup`. */
export function NoticePopup({
  topView,
  text,
  textStyle,
  message,
  buttonLabel,
  onButton,
  closeOnButton = true,
  buttonWidth,
  buttonHeight = 42,
  leadingView,
  showCloseButton = false,
  onClose,
  backdropColor,
}: NoticePopupProps) {
  return (
    <div className={styles.page} style={{ background: backdropColor }}>
      <div className={styles.box} style={{ '--box': 240 } as CSSProperties}>
        <div className={`${styles.card} ${notice.card}`}>
          <h2 className={`${styles.title} ${notice.text}`} style={textStyle}>
            {text}
          </h2>
          {message}
          <div className={styles.buttons}>
            {leadingView}
            {buttonLabel && (
              <PopupButton
                label={buttonLabel}
                color="primary"
                width={buttonWidth ? `calc(${buttonWidth} * var(--u))` : 'calc(0.65 * var(--stage-width))'}
                height={`calc(${buttonHeight} * var(--hu))`}
                closes={closeOnButton}
                onTap={onButton}
              />
            )}
          </div>
        </div>
        <div className={styles.top}>{topView}</div>
        {showCloseButton && (
          <SoundButton label="Close" className={notice.close} onTap={onClose}>
            <img src={picture('btn_popup_close')} alt="" />
          </SoundButton>
        )}
      </div>
    </div>
  );
}
