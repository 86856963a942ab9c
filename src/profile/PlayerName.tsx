import { useMemo } from 'react';
import { playerDisplayName } from '../records/PlayerRecord';
import { Players } from '../registry/contracts/Players';
import { service } from '../registry/services';
import { useStream } from '../state/useBloc';

/** The player's display name. Empty until it is loaded. */
export function PlayerName({ playerId }: { playerId: string }) {
  return usePlayerName(playerId);
}

export function usePlayerName(playerId: string): string {
  const players = service(Players);
  const names = useMemo(() => players.nameStream(playerId), [players, playerId]);
  return useStream(names, playerDisplayName(players.cachedPlayer(playerId)));
}
