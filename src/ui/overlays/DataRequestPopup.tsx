import type { ReactNode } from 'react';
import { DepthButton } from '../buttons/DepthButton';
import { CenteredRow } from '../frame/CenteredRow';
import confirm from './ConfirmPopup.module.css';
import styles from './DataRequestPopup.module.css';
import { useCloseAnd } from './useClose';

interface DataRequestPopupProps {
  readonly onRequest: () => unknown;
  readonly onCancel?: () => unknown;
  readonly title: ReactNode;
  readonly detail: ReactNode;
}

/** Asks for confirmation before the player's own data is requested. */
export function DataRequestPopup({ onRequest, onCancel, title, detail }: DataRequestPopupProps) {
  const closeAnd = useCloseAnd();
  return (
    <div className={confirm.page}>
      <div className={styles.card}>
        {title}
        {detail}
        <CenteredRow gap={5}>
          <DepthButton
            className={confirm.button}
            label="Cancel"
            color="secondary"
            width={130}
            onTap={closeAnd(onCancel)}
          />
          <DepthButton className={confirm.button} label="Request" width={130} onTap={closeAnd(onRequest)} />
        </CenteredRow>
      </div>
    </div>
  );
}
