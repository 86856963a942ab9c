import { type ComponentType, useDeferredValue, useState } from 'react';
import { FeatureLoader, type FeatureName } from '../registry/contracts/FeatureLoader';
import { service } from '../registry/services';
import { useLoaded } from '../state/useLoaded';
import { PageLoading } from '../ui/loading/PageLoading';
import { loadPart } from '../ui/loading/reloadGame';
import { SlowLoading } from '../ui/loading/SlowLoading';

interface LazyTabProps {
  readonly feature: FeatureName;
  readonly load: () => Promise<ComponentType>;
}

/** A tab whose code and services are loaded when it is first opened. */
export function LazyTab({ feature, load }: LazyTabProps) {
  const [attempt, setAttempt] = useState(1);
  const loaded = useLoaded(async () => {
    try {
      const [Page] = await Promise.all([loadPart(load), service(FeatureLoader).open(feature)]);
      return { Page };
    } catch (error) {
      console.error(`The ${feature} could not be opened`, error);
      return 'failed';
    }
  }, attempt);
  const page = useDeferredValue(loaded);

  if (page && page !== 'failed') return <page.Page />;
  return (
    <PageLoading
      failure={page && 'This could not be opened. Please check your connection.'}
      onRetry={() => setAttempt(attempt + 1)}
      whileLoading={<SlowLoading />}
    />
  );
}
