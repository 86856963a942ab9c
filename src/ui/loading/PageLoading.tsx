import type { ReactNode } from 'react';
import { DepthButton } from '../buttons/DepthButton';
import { LoadingSpinner } from './LoadingSpinner';
import styles from './PageLoading.module.css';

interface PageLoadingProps {
  /** Error message; undefined while loading. */
  readonly failure: string | undefined;
  readonly onRetry: () => unknown;
  /** Another way out, shown with the error. */
  readonly children?: ReactNode;
  readonly whileLoading?: ReactNode;
}

/** Fills a page while its content is loading, and offers to retry after an error. */
export const PageLoading = ({ failure, onRetry, children, whileLoading }: PageLoadingProps) => (
  <div className={styles.room}>
    {failure ? (
      <>
        <p role="alert">{failure}</p>
        <DepthButton label="Try Again" width={190} onTap={onRetry} />
        {children}
      </>
    ) : (
      <>
        <LoadingSpinner />
        {whileLoading}
      </>
    )}
  </div>
);
