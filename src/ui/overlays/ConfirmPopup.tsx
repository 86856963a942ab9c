import type { ReactNode } from 'react';
import { DepthButton } from '../buttons/DepthButton';
import { CenteredRow } from '../frame/CenteredRow';
import { FitText } from '../frame/FitText';
import { DelayedRender } from '../motion/DelayedRender';
import styles from './ConfirmPopup.module.css';
import { useCloseAnd } from './useClose';

interface ConfirmPopupProps {
  readonly onConfirm?: () => unknown;
  readonly onCancel?: () => unknown;
  readonly title: string;
  readonly message: string;
  /** Placed over the border between the coloured and the white half. */
  readonly picture: ReactNode;
  readonly confirmLabel: string;
  readonly cancelLabel: string;
  /** Shown under the card, e.g. a link to another way out. */
  readonly below?: ReactNode;
}

/** Asks a question, with a picture. Both buttons close the popup before their action runs. */
export function ConfirmPopup({
  onConfirm,
  onCancel,
  title,
  message,
  picture,
  confirmLabel,
  cancelLabel,
  below,
}: ConfirmPopupProps) {
  const closeAnd = useCloseAnd();
  return (
    <div className={styles.page}>
      <div className={styles.card}>
        <div className={styles.head} />
        <h2 className={styles.title}>
          <FitText>{title}</FitText>
        </h2>
        <DelayedRender by={30}>
          <div className={styles.picture}>{picture}</div>
        </DelayedRender>
        <div className={styles.body}>
          <p>{message}</p>
          <CenteredRow gap={5}>
            <DepthButton
              className={styles.button}
              label={cancelLabel}
              color="secondary"
              width={130}
              onTap={closeAnd(onCancel)}
            />
            <DepthButton
              className={styles.button}
              label={confirmLabel}
              width={130}
              onTap={closeAnd(onConfirm)}
            />
          </CenteredRow>
        </div>
      </div>
      {below}
    </div>
  );
}
