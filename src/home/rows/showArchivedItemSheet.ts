import type { GameModel } from '../../data/games/GameModel';
import { askToDeleteGame } from '../../games/askToDeleteGame';
import { GamesService } from '../../registry/contracts/GamesService';
import { service } from '../../registry/services';
import { openGame } from '../../services/games/gameNavigation';
import { showActionSheet } from '../../ui/overlays/ActionSheet';

/** Lets the player unarchive or delete an archived game. */
export function showArchivedItemSheet(game: GameModel): void {
  showActionSheet({
    title: 'Archive Games',
    actions: [
      {
        title: 'Unarchive',
        text: 'Resume playing with this player',
        onTap: () => {
          void service(GamesService).setGameArchived(game, false);
          openGame(game);
        },
      },
      {
        title: 'Delete',
        text: 'The game will be permanently deleted',
        isFinal: true,
        onTap: () => askToDeleteGame(game),
      },
    ],
  });
}
