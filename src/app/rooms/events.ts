import { LiveEvents } from '../../data/events/LiveEvents';
import { EventsService } from '../../registry/contracts/EventsService';
import { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { RemoteConfigService } from '../../registry/contracts/RemoteConfigService';
import type { RoomContext } from './PlayerRooms';

/** The timed events, which home asks about when nothing else is to be done. */
export function registerRoom({ scope, playerId, backend: { documents } }: RoomContext): void {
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
