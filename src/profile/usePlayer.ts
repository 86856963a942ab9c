import { useMemo } from 'react';
import { filter } from 'rxjs';
import { isEmptyPlayer, type PlayerRecord } from '../records/PlayerRecord';
import { Players } from '../registry/contracts/Players';
import { service } from '../registry/services';
import { useStream } from '../state/useBloc';

/** A player's record as it stands now; an empty one until it is known. The last one stays after a deletion. */
export function usePlayer(playerId: string): PlayerRecord {
  const players = service(Players);
  const records = useMemo(
    () => players.playerStream(playerId).pipe(filter((player) => !isEmptyPlayer(player))),
    [players, playerId],
  );
  return useStream(records, players.cachedPlayer(playerId));
}
