import { type MouseEvent, type ReactNode, useState } from 'react';
import styles from './PlainNotice.module.css';

interface PlainNoticeProps {
  readonly text: string;
  /** Is given a function that tells whether the notice is still there: what was missing may arrive in the meantime. */
  readonly onRetry: (isNeeded: () => boolean) => Promise<unknown>;
  /** Further buttons. */
  readonly children?: ReactNode;
}

/** Says that something is wrong and offers ways on, without pictures or code that could be missing, too. */
export function PlainNotice({ text, onRetry, children }: PlainNoticeProps) {
  const [isTrying, setTrying] = useState(false);
  const tryAgain = async ({ currentTarget }: MouseEvent) => {
    setTrying(true);
    await onRetry(() => currentTarget.isConnected);
    setTrying(false);
  };
  return (
    <div className={styles.notice} role="alert">
      <p>{text}</p>
      <button type="button" disabled={isTrying} onClick={tryAgain}>
        Try Again
      </button>
      {children}
    </div>
  );
}
