import { serviceKey } from '../Registry';

/** Parts of the game that many players open late or never. */
export type FeatureName = 'events' | 'groups';

/** The services of a feature are loaded and registered for the player when it is first entered. */
export interface FeatureLoader {
  /** Fails when the line does; opening it again tries again. */
  open(feature: FeatureName): Promise<void>;
}
export const FeatureLoader = serviceKey<FeatureLoader>('FeatureLoader');
