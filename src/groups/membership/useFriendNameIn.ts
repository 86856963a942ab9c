import { useMemo } from 'react';
import { map, of } from 'rxjs';
import type { Group } from '../../records/groups/Group';
import { isEmptyPlayer, playerDisplayName } from '../../records/PlayerRecord';
import { GamesService } from '../../registry/contracts/GamesService';
import { Players } from '../../registry/contracts/Players';
import { service } from '../../registry/services';
import { useStream } from '../../state/useBloc';

/** Returns the name of the first member whom the player knows from games. */
export function useFriendNameIn({ memberIds }: Group): string | undefined {
  const friendId = useMemo(() => {
    const known = service(GamesService).recentOpponentIds();
    return memberIds.find((id) => known.includes(id));
  }, [memberIds]);
  const names = useMemo(
    () =>
      friendId
        ? service(Players)
            .playerStream(friendId)
            .pipe(map((player) => (isEmptyPlayer(player) ? undefined : playerDisplayName(player))))
        : of(undefined),
    [friendId],
  );
  return useStream(names, undefined);
}
