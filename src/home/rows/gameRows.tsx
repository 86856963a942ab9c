import type { GameModel } from '../../data/games/GameModel';
import { showGameSettingsSheet } from '../../games/chat/showGameSettingsSheet';
import { askAboutPlayer } from '../../profile/askAboutPlayer';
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
    <HomeListRowActions
      onSettings={() => showGameSettingsSheet(game)}
      onArchive={() => askToArchive(game, bloc)}
    >
      <GameListRow game={game} onOpen={() => bloc.add({ type: 'OpenGameEvent', game })} />
    </HomeListRowActions>
  ),
});

const archivedRow = (game: GameModel): HomeRow => ({
  key: archivedKey(game.id),
  list: 'archived',
  view: <GameListRow game={game} onOpen={showArchivedItemSheet} />,
});

async function askToArchive(game: GameModel, bloc: HomeBloc): Promise<void> {
  const question = {
    title: 'Archive game?',
    message: 'Are you sure that you want to archive this game?',
    height: 240,
  };
  if (await askAboutPlayer(game.opponentId, question)) bloc.add({ type: 'ArchiveGameEvent', game });
}
