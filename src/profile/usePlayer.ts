import { useMemo } from 'react';
import type { PlayerRecord } from '../records/PlayerRecord';
import { Players } from '../registry/contracts/Players';
import { service } from '../registry/services';
import { useStream } from '../state/useBloc';

/** A player's record as it stands now; an empty one until it is known. */
export function usePlayer(playerId: string): PlayerRecord {
  const players = service(Players);
  const records = useMemo(() => players.playerStream(playerId), [players, playerId]);
  return useStream(records, players.cachedPlayer(playerId));
}
