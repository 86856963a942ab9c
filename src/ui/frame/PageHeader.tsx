import type { ReactNode } from 'react';
import { HeaderBackButton } from '../buttons/HeaderBackButton';
import { FitText } from './FitText';
import styles from './PageHeader.module.css';

interface PageHeaderProps {
  readonly title: string;
  readonly subtitle?: string;
  /** False where the page is a tab of home. */
  readonly hasBack?: boolean;
  /** By default the same as the phone's back button. */
  readonly onBack?: () => unknown;
  /** Shown at the right end, such as the player's coins. */
  readonly children?: ReactNode;
}

/** Back button and title at the upper edge of a page, below the phone's notch. */
export const PageHeader = ({ title, subtitle, hasBack = true, onBack, children }: PageHeaderProps) => (
  <header className={styles.header}>
    <div>{hasBack && <HeaderBackButton onTap={onBack} />}</div>
    <div className={styles.title}>
      <h1>
        <FitText>{title}</FitText>
      </h1>
      {subtitle && <p>{subtitle}</p>}
    </div>
    <div className={styles.end}>{children}</div>
  </header>
);
