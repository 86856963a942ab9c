import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { filter, skip } from 'rxjs';
import { Backend } from '../../registry/contracts/Backend';
import { service } from '../../registry/services';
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

/**
 * Fills a page while its content is loading, and offers to retry after an error. Retries by itself when the connection
 * is back.
 */
export function PageLoading({ failure, onRetry, children, whileLoading }: PageLoadingProps) {
  const retry = useEffectEvent(onRetry);
  const hasFailed = failure !== undefined;
  useEffect(() => {
    if (!hasFailed) return;
    const { connected } = service(Backend).presence;
    const reconnected = connected.pipe(skip(1), filter(Boolean)).subscribe(() => void retry());
    return () => reconnected.unsubscribe();
  }, [hasFailed]);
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
