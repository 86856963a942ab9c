import { useMemo } from 'react';
import { map } from 'rxjs';
import { playerDisplayName } from '../records/PlayerRecord';
import { Players } from '../registry/contracts/Players';
import { service } from '../registry/services';
import { useStream } from '../state/useBloc';

/** What others call a player; empty until it is known. */
export function PlayerName({ playerId }: { playerId: string }) {
  return usePlayerName(playerId);
}

export function usePlayerName(playerId: string): string {
  const players = service(Players);
  const names = useMemo(
    () => players.playerStream(playerId).pipe(map(playerDisplayName)),
    [players, playerId],
  );
  return useStream(names, playerDisplayName(players.cachedPlayer(playerId)));
}
