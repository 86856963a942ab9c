import { Observable } from 'rxjs';
import { EventsService } from '../registry/contracts/EventsService';
import { FeatureLoader, type FeatureName } from '../registry/contracts/FeatureLoader';
import { GroupsService } from '../registry/contracts/GroupsService';
import { hasService, service } from '../registry/services';
import { tryUntilDone } from '../state/tryUntilDone';
import { whenStill } from '../state/waits';

/** A service of each feature, which is there as soon as the feature is loaded. */
const services = { events: EventsService, groups: GroupsService } as const;

/**
 * Loads a feature after the games, when home is idle, and tries again without a connection. Emits once the feature is
 * there: at once if it is loaded already.
 */
export const enterFeature = (feature: FeatureName): Observable<void> =>
  new Observable((home) => {
    if (hasService(services[feature])) return home.next();
    const load = async () => {
      await whenStill();
      await service(FeatureLoader).open(feature);
    };
    void tryUntilDone(load, () => !home.closed).then(() => home.next());
  });
