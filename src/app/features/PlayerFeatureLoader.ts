import type { Backend } from '../../backend/Backend';
import { BackendError } from '../../backend/BackendError';
import type { FeatureLoader, FeatureName } from '../../registry/contracts/FeatureLoader';
import type { Registry } from '../../registry/Registry';
import { Disposer } from '../../state/Disposer';
import { loadOnce } from '../../state/loadOnce';
import { loadPart } from '../../ui/loading/reloadGame';

export interface FeatureContext {
  /** The signed-in player's registry, for the feature's services. */
  readonly scope: Registry;
  readonly playerId: string;
  readonly backend: Backend;
}

type FeatureModule = { readonly registerFeature: (context: FeatureContext) => void };

const modules: Readonly<Record<FeatureName, () => Promise<FeatureModule>>> = {
  events: () => import('./events'),
  groups: () => import('./groups'),
};

export class PlayerFeatureLoader implements FeatureLoader {
  private readonly resources = new Disposer();
  private readonly opened = new Set<FeatureName>();

  constructor(private readonly context: FeatureContext) {}

  readonly open = loadOnce(async (feature: FeatureName) => {
    const { registerFeature } = await loadPart(modules[feature]).catch((error) => {
      // Tells callers that the same may work later. Moves saved on the phone would be given up otherwise.
      throw new BackendError('unavailable', `The code of ${feature} could not be loaded`, error);
    });
    // The player may have signed out meanwhile.
    if (this.resources.disposed) return;
    registerFeature(this.context);
    this.opened.add(feature);
  });

  isOpen(feature: FeatureName): boolean {
    return this.opened.has(feature);
  }

  close(): void {
    this.resources.dispose();
  }
}
