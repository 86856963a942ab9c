import { combineLatest, map, type Observable, of, startWith } from 'rxjs';
import type { GameModel } from '../../data/games/GameModel';

/** Emits in how many of the games it is the player's turn or there are unread messages. */
export function archivedAttentionCount(
  games: readonly GameModel[],
  unreadIn: (gameId: string) => Observable<number>,
): Observable<number> {
  const turns = games.filter((game) => game.isMyTurn).length;
  const unread = games
    .filter((game) => !game.isMyTurn && game.isGameChatAllowed)
    .map((game) => unreadIn(game.id).pipe(startWith(0)));
  if (unread.length === 0) return of(turns);
  return combineLatest(unread).pipe(map((counts) => turns + counts.filter((count) => count > 0).length));
}
