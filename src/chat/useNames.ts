import { useMemo } from 'react';
import { combineLatest, startWith } from 'rxjs';
import { isId } from '../backend/shared/ids';
import { playerDisplayName } from '../records/PlayerRecord';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { Players } from '../registry/contracts/Players';
import { service } from '../registry/services';
import { useStream } from '../state/useBloc';
import { isolateName } from '../ui/text';

/**
 * Returns a function that gives players' names: "You" for the signed-in player, and an empty text until a record is
 * loaded.
 */
export function useNames(playerIds: readonly string[]): (playerId: string) => string {
  const players = service(Players);
  const own = service(OwnPlayer).playerId;
  const others = [...new Set(playerIds)].filter((id) => isId(id) && id !== own).join(' ');
  const streams = useMemo(() => {
    const ids = others.split(' ').filter(Boolean);
    const named = ids.map((id) => [id, players.nameStream(id).pipe(startWith(cachedName(players, id)))]);
    return combineLatest<Record<string, string>>(Object.fromEntries(named));
  }, [players, others]);
  const names = useStream(streams, {});
  return (id) => (id === own ? 'You' : (names[id] ?? cachedName(players, id)));
}

/** Like `useNames`, for names that are put into sentences. */
export function useNamesInText(playerIds: readonly string[]): (playerId: string) => string {
  const nameOf = useNames(playerIds);
  return (id) => isolateName(nameOf(id));
}

const cachedName = (players: Players, playerId: string) => playerDisplayName(players.cachedPlayer(playerId));

export const useName = (playerId: string): string => useNames([playerId])(playerId);
