import type { GameModel } from '../../data/games/GameModel';
import type { HomeBloc } from '../HomeBloc';
import { GameListRow } from './GameListRow';
import { HomeListRowActions } from './HomeListRowActions';
import { archivedKey, type HomeRow } from './HomeRow';
import { showArchivedItemSheet } from './showArchivedItemSheet';
import { isWatchable, waitsForPlayer } from './waitsForPlayer';

/** Returns the rows of the player's games of two. */
export const gameRows = (games: readonly GameModel[], bloc: HomeBloc): readonly HomeRow[] =>
  games.map((game) => (game.isGameArchivedByMe ? archivedRow(game) : activeRow(game, bloc)));

const activeRow = (game: GameModel, bloc: HomeBloc): HomeRow => ({
  key: game.id,
  list: game.isMyTurn ? 'yours' : 'theirs',
  ...(isWatchable(game) && { rank: 'film' }),
  time: game.game?.updatedAt.toMillis() ?? 0,
  isWaiting: waitsForPlayer(game),
  view: (
    <HomeListRowActions game={game} bloc={bloc}>
      <GameListRow game={game} onOpen={() => bloc.add({ type: 'OpenGameEvent', game })} />
    </HomeListRowActions>
  ),
});

const archivedRow = (game: GameModel): HomeRow => ({
  key: archivedKey(game.id),
  list: 'archived',
  view: <GameListRow game={game} onOpen={showArchivedItemSheet} />,
});
