import { useEffect, useReducer } from 'react';
import { isId } from '../backend/shared/ids';
import { isEmptyPlayer, playerDisplayName } from '../records/PlayerRecord';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { Players } from '../registry/contracts/Players';
import { service } from '../registry/services';

/** Who isn't there any more. */
const gone = new Set<string>();
const stranger = 'Somebody';

/** "You" for the signed-in player; others are empty until their record is there. */
export function useNames(playerIds: readonly string[]): (playerId: string) => string {
  const [, render] = useReducer((count: number) => count + 1, 0);
  const players = service(Players);
  const own = service(OwnPlayer).playerId;
  const unknown = [...new Set(playerIds)]
    .filter((id) => isId(id) && id !== own && isEmptyPlayer(players.cachedPlayer(id)))
    .join(' ');
  useEffect(() => {
    if (!unknown) return;
    let isHere = true;
    for (const id of unknown.split(' ')) {
      players.fetchPlayer(id).then(
        (player) => {
          if (isEmptyPlayer(player)) gone.add(id);
          if (isHere) render();
        },
        () => {},
      );
    }
    return () => {
      isHere = false;
    };
  }, [players, unknown]);
  return (id) => {
    if (id === own) return 'You';
    const player = players.cachedPlayer(id);
    return isEmptyPlayer(player) && gone.has(id) ? stranger : playerDisplayName(player);
  };
}

export const useName = (playerId: string): string => useNames([playerId])(playerId);
