import { useMemo } from 'react';
import { type SpotlightItem, unseenBy } from '../records/SpotlightEntry';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { SpotlightService } from '../registry/contracts/SpotlightService';
import { service } from '../registry/services';
import { useStream } from '../state/useBloc';

const none: readonly SpotlightItem[] = [];

/** Returns a player's Spotlight drawings, and how many of them the signed-in player hasn't seen. */
export function useSpotlight(playerId: string) {
  const spotlight = service(SpotlightService);
  const live = useMemo(() => spotlight.liveSpotlightEntriesOf(playerId), [spotlight, playerId]);
  const entries = useStream(live, none);
  return { entries, unseen: unseenBy(service(OwnPlayer).playerId, entries) };
}
