import type { ReactNode } from 'react';
import styles from './PlainNotice.module.css';

interface PlainNoticeProps {
  readonly text: string;
  /** Buttons. */
  readonly children: ReactNode;
}

/** Says that something is wrong and offers ways on, without pictures or code that could be missing, too. */
export const PlainNotice = ({ text, children }: PlainNoticeProps) => (
  <div className={styles.notice} role="alert">
    <p>{text}</p>
    {children}
  </div>
);
