import type { CSSProperties, ReactNode } from 'react';
import { SoundButton } from '../buttons/SoundButton';
import { type PictureName, picture } from '../pictures/picture';
import notice from './NoticePopup.module.css';
import { PopupButton } from './PopupButton';
import styles from './popup.module.css';
import { useClose } from './useClose';

interface AppPopupProps {
  readonly buttonLabel: string;
  readonly title: string;
  /** Text, or text with highlighted parts. */
  readonly message?: ReactNode;
  readonly onButton?: () => unknown;
  readonly closeOnButton?: boolean;
  /** Doesn't wait for the button's animation, during which an event from outside could close the popup. */
  readonly isInstant?: boolean;
  /** For an action that does harm: its button is red, the other one blue. */
  readonly isHarmful?: boolean;
  /** Design pixels. */
  readonly buttonWidth?: number;
  /** Adds a grey button to the left of the blue one. */
  readonly secondaryLabel?: string;
  readonly onSecondary?: () => unknown;
  readonly closeOnSecondary?: boolean;
  /** Adds a small cross in the corner, which closes the popup without choosing a button. */
  readonly showCloseButton?: boolean;
  /** Shown in a badge on the card's upper edge. */
  readonly image?: PictureName;
  /** Shows the image without the badge behind it. */
  readonly isBadgeBare?: boolean;
  /** Replaces the badge. */
  readonly topView?: ReactNode;
  /** Design pixels. */
  readonly height?: number;
}

/** The standard popup: title, message and one or two buttons. Open it with `showPopup`. */
export function AppPopup({
  buttonLabel,
  title,
  message,
  onButton,
  closeOnButton = true,
  isInstant,
  isHarmful = false,
  buttonWidth = 130,
  secondaryLabel,
  onSecondary,
  closeOnSecondary = true,
  showCloseButton = false,
  image,
  isBadgeBare = false,
  topView,
  height = 260,
}: AppPopupProps) {
  const close = useClose();
  const badge = image && (
    <div className={styles.badge} data-bare={isBadgeBare || undefined}>
      <img src={picture(image)} alt="" />
    </div>
  );
  return (
    <div className={styles.page}>
      <div className={styles.box} style={{ '--box': height } as CSSProperties}>
        <div className={styles.card}>
          <h2 className={styles.title}>{title}</h2>
          {message && <div className={styles.message}>{message}</div>}
          <div className={styles.buttons}>
            {secondaryLabel && (
              <PopupButton
                label={secondaryLabel}
                color={isHarmful ? 'primary' : 'secondary'}
                width="calc(130 * var(--wu))"
                closes={closeOnSecondary}
                onTap={onSecondary}
              />
            )}
            <PopupButton
              label={buttonLabel}
              color={isHarmful ? 'harmful' : 'primary'}
              width={`calc(${buttonWidth} * var(--wu))`}
              closes={closeOnButton}
              instant={isInstant}
              onTap={onButton}
            />
          </div>
        </div>
        {(topView || badge) && <div className={styles.top}>{topView ?? badge}</div>}
        {showCloseButton && (
          <SoundButton label="Close" className={notice.close} onTap={() => close()}>
            <img src={picture('btn_popup_close')} alt="" />
          </SoundButton>
        )}
      </div>
    </div>
  );
}
