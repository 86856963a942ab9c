import type { ReactNode } from 'react';
import type { GameModel } from '../../data/games/GameModel';
import { showGameSettingsSheet } from '../../games/chat/showGameSettingsSheet';
import { askAboutPlayer } from '../../profile/askAboutPlayer';
import type { HomeBloc } from '../HomeBloc';
import { archiveIcon, settingsIcon } from './LineIcon';
import { RowActions } from './RowActions';

interface HomeListRowActionsProps {
  readonly game: GameModel;
  readonly bloc: HomeBloc;
  readonly children: ReactNode;
}

/** A game's row with actions such as archiving behind it. */
export function HomeListRowActions({ game, bloc, children }: HomeListRowActionsProps) {
  return (
    <RowActions
      actions={[
        {
          label: 'Settings',
          color: '#3e42b5',
          icon: settingsIcon,
          onTap: () => showGameSettingsSheet(game),
        },
        { label: 'Archive', color: 'var(--sky)', icon: archiveIcon, onTap: () => askToArchive(game, bloc) },
      ]}
    >
      {children}
    </RowActions>
  );
}

async function askToArchive(game: GameModel, bloc: HomeBloc): Promise<void> {
  const question = {
    title: 'Archive game?',
    message: 'Are you sure that you want to archive this game?',
    height: 240,
  };
  if (await askAboutPlayer(game.opponentId, question)) bloc.add({ type: 'ArchiveGameEvent', game });
}
