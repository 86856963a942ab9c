import { type ComponentType, useEffect, useState } from 'react';
import { FeatureLoader, type FeatureName } from '../registry/contracts/FeatureLoader';
import { service } from '../registry/services';
import { PageLoading } from '../ui/loading/PageLoading';

interface RoomTabProps {
  readonly feature: FeatureName;
  readonly load: () => Promise<ComponentType>;
}

/** A tab whose code and services are loaded when it is first opened. */
export function LazyTab({ feature, load }: RoomTabProps) {
  const [page, setPage] = useState<{ readonly Page: ComponentType } | 'failed'>();
  const [attempt, setAttempt] = useState(1);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt loads once
  useEffect(() => {
    let isHere = true;
    Promise.all([load(), service(FeatureLoader).open(feature)])
      .then(([Page]) => isHere && setPage({ Page }))
      .catch((error) => {
        console.error(`The ${feature} could not be opened`, error);
        if (isHere) setPage('failed');
      });
    return () => {
      isHere = false;
    };
  }, [attempt]);

  if (page && page !== 'failed') return <page.Page />;
  const tryAgain = () => {
    setPage(undefined);
    setAttempt(attempt + 1);
  };
  return (
    <PageLoading failure={page && 'This could not be opened. Is there a connection?'} onRetry={tryAgain} />
  );
}
