import { Observable } from 'rxjs';
import { FeatureLoader, type FeatureName } from '../registry/contracts/FeatureLoader';
import { service } from '../registry/services';
import { tryUntilDone } from '../state/tryUntilDone';
import { whenStill } from '../state/waits';

/**
 * Loads a feature after the games, when home is idle, and tries again without a connection. Emits once the feature is
 * there: at once if it is loaded already.
 */
export const enterFeature = (feature: FeatureName): Observable<void> =>
  new Observable((home) => {
    if (service(FeatureLoader).isOpen(feature)) return home.next();
    const load = async () => {
      await whenStill();
      await service(FeatureLoader).open(feature);
    };
    void tryUntilDone(load, () => !home.closed).then(() => home.next());
  });
