import type { ReactNode } from 'react';
import { DepthButton } from '../buttons/DepthButton';
import { LoadingSpinner } from './LoadingSpinner';
import styles from './PageLoading.module.css';

interface OnItsWayProps {
  /** Why it doesn't come; nothing while it may. */
  readonly failure: string | undefined;
  readonly onRetry: () => unknown;
  /** Another way out of a failure. */
  readonly children?: ReactNode;
}

/** Fills a page while its content is fetched, and offers another try when that has failed. */
export const PageLoading = ({ failure, onRetry, children }: OnItsWayProps) => (
  <div className={styles.room}>
    {failure ? (
      <>
        <p role="alert">{failure}</p>
        <DepthButton label="Try Again" width={190} onTap={onRetry} />
        {children}
      </>
    ) : (
      <LoadingSpinner />
    )}
  </div>
);
