import { serviceKey } from '../Registry';

/** Parts of the game that are loaded on demand, since many players open them late or never. */
export type FeatureName = 'events' | 'groups';

/** Loads a feature's services and registers them for the player when the feature is first opened. */
export interface FeatureLoader {
  /** Fails without a connection. The next call tries again. */
  open(feature: FeatureName): Promise<void>;
  /** True once the feature's services are registered. */
  isOpen(feature: FeatureName): boolean;
}
export const FeatureLoader = serviceKey<FeatureLoader>('FeatureLoader');
