import type { Backend } from '../../backend/Backend';
import type { FeatureLoader, FeatureName } from '../../registry/contracts/FeatureLoader';
import type { Registry } from '../../registry/Registry';
import { Disposer } from '../../state/Disposer';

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
  private readonly opened = new Map<FeatureName, Promise<void>>();

  constructor(private readonly context: FeatureContext) {}

  open(feature: FeatureName): Promise<void> {
    const known = this.opened.get(feature);
    if (known) return known;
    const opening = this.register(feature);
    this.opened.set(feature, opening);
    opening.catch(() => this.opened.delete(feature));
    return opening;
  }

  close(): void {
    this.resources.dispose();
  }

  private async register(feature: FeatureName): Promise<void> {
    const { registerFeature } = await modules[feature]();
    // The player may have signed out meanwhile.
    if (!this.resources.disposed) registerFeature(this.context);
  }
}
