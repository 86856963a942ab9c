import { useMemo } from 'react';
import { filter } from 'rxjs';
import { isEmptyPlayer, type PlayerRecord } from '../records/PlayerRecord';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { Players } from '../registry/contracts/Players';
import { service } from '../registry/services';
import { useStream } from '../state/useBloc';

/**
 * Returns a player's current record, or an empty one until it is loaded. After the player is deleted the last record
 * stays.
 */
export function usePlayer(playerId: string): PlayerRecord {
  const players = service(Players);
  const records = useMemo(
    () => players.playerStream(playerId).pipe(filter((player) => !isEmptyPlayer(player))),
    [players, playerId],
  );
  return useStream(records, players.cachedPlayer(playerId));
}

/** Returns the signed-in player's current record. */
export function useOwnPlayer(): PlayerRecord {
  const { currentPlayers, currentPlayer } = service(OwnPlayer);
  return useStream(currentPlayers, currentPlayer);
}
