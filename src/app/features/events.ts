import { LiveEvents } from '../../data/events/LiveEvents';
import { EventsService } from '../../registry/contracts/EventsService';
import { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { RemoteConfigService } from '../../registry/contracts/RemoteConfigService';
import type { FeatureContext } from './PlayerFeatureLoader';

/** Registers the service for timed events. Home loads it when it has nothing else to do. */
export function registerFeature({ scope, playerId, backend: { documents } }: FeatureContext): void {
  scope.register(
    EventsService,
    new LiveEvents({
      playerId,
      documents,
      config: scope.get(RemoteConfigService),
      preferences: scope.get(PreferenceStore),
      progression: scope.get(LevelProgressionService),
    }),
  );
}
