import { type ReactNode, useEffect } from 'react';
import { openDrawing } from '../services/games/openDrawing';
import { goHome } from '../services/home/homeNavigation';
import { useBloc } from '../state/useBloc';
import { appNavigator } from '../ui/navigation/Navigator';
import { useBackHandler } from '../ui/navigation/pageHooks';
import { AppPopup } from '../ui/overlays/AppPopup';
import { showPopup } from '../ui/overlays/showPopup';
import type { CreateGameBloc, GameOpeningState, LoadGameBloc } from './GameOpeningBloc';

interface GameOpeningViewProps {
  readonly bloc: LoadGameBloc | CreateGameBloc;
  readonly children: ReactNode;
}

/**
 * Shows `children` until the game's next screen replaces the page. Errors show a popup with a button that leads on.
 */
export function GameOpeningView({ bloc, children }: GameOpeningViewProps) {
  const state = useBloc(bloc);
  useBackHandler(() => true);
  useEffect(() => follow(bloc, state), [bloc, state]);
  return children;
}

function follow(bloc: LoadGameBloc | CreateGameBloc, state: GameOpeningState): void {
  switch (state.type) {
    case 'loading':
      return;
    case 'draw':
      openDrawing(state.game, false, state.isNewGame);
      return;
    case 'guess':
      void appNavigator.replace('/guess', [state.game, state.drawing]);
      return;
    case 'playback':
      void appNavigator.replace('/playback', [state.game, state.drawing, state.record]);
      return;
    case 'wait':
      void appNavigator.replace('/waitPage', [state.game]);
      return;
    case 'closed':
      showPopup(
        <AppPopup
          title="Oh no!"
          message={state.reason}
          image="popup_sad"
          buttonLabel="Home"
          onButton={goHome}
        />,
        { back: 'stay' },
      );
      return;
    case 'failed':
      showPopup(
        <AppPopup
          title="Oh no!"
          message="The game could not be loaded."
          image="popup_nointernet"
          buttonLabel="Try again"
          onButton={() => bloc.add({ type: 'StartEvent' })}
          secondaryLabel="Home"
          onSecondary={goHome}
        />,
        { back: 'stay' },
      );
      return;
    case 'replayLost':
      showPopup(
        <AppPopup
          title="Replay missing"
          message={`We can't show how ${state.game.opponentName} guessed your drawing.`}
          image="popup_sad"
          buttonLabel="Skip it"
          onButton={() => bloc.add({ type: 'SkipReplayEvent' })}
          secondaryLabel="Try again"
          onSecondary={() => bloc.add({ type: 'StartEvent' })}
        />,
        { back: 'stay' },
      );
  }
}
