import type { ReactNode } from 'react';
import { DepthButton } from '../buttons/DepthButton';
import { LoadingSpinner } from './LoadingSpinner';
import styles from './PageLoading.module.css';
import { useReconnected } from './useReconnected';

interface PageLoadingProps {
  /** Error message; undefined while loading. */
  readonly failure: string | undefined;
  readonly onRetry: () => unknown;
  /** Another way out, shown with the error. */
  readonly children?: ReactNode;
  readonly whileLoading?: ReactNode;
}

/**
 * Fills a page while its content is loading, and offers to retry after an error. Retries by itself when the connection
 * is back.
 */
export function PageLoading({ failure, onRetry, children, whileLoading }: PageLoadingProps) {
  useReconnected(failure !== undefined, onRetry);
  return (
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
}
