import { type ReactNode, useEffect } from 'react';
import { goHome } from '../services/home/homeNavigation';
import { useBloc } from '../state/useBloc';
import { appNavigator } from '../ui/navigation/Navigator';
import { useBackHandler, useOnTop } from '../ui/navigation/pageHooks';
import { AppPopup } from '../ui/overlays/AppPopup';
import type { Overlay } from '../ui/overlays/overlays';
import { showPopup } from '../ui/overlays/showPopup';
import type { CreateGameBloc, GameOpeningState, LoadGameBloc } from './GameOpeningBloc';
import { openTurn } from './loadTurn';

interface GameOpeningViewProps {
  readonly bloc: LoadGameBloc | CreateGameBloc;
  readonly children: ReactNode;
}

/**
 * Shows `children` until the game's next screen replaces the page. Errors show a popup with a button that leads on.
 */
export function GameOpeningView({ bloc, children }: GameOpeningViewProps) {
  const state = useBloc(bloc);
  const isOnTop = useOnTop();
  useBackHandler(() => true);
  useEffect(() => {
    // A banner may have opened another page, which must not be replaced.
    const popup = isOnTop ? follow(bloc, state) : undefined;
    return () => popup?.close();
  }, [bloc, state, isOnTop]);
  return children;
}

/** Opens the next page, or returns the popup that tells why there is none. */
function follow(bloc: LoadGameBloc | CreateGameBloc, state: GameOpeningState): Overlay | undefined {
  switch (state.type) {
    case 'loading':
      return undefined;
    case 'draw':
    case 'guess':
    case 'playback':
      return void openTurn(state);
    case 'wait':
      return void appNavigator.replace('/waitPage', [state.game]);
    case 'closed':
      return showPopup(
        <AppPopup
          title="Oh no!"
          message={state.reason}
          image="popup_sad"
          buttonLabel="Home"
          onButton={goHome}
        />,
        { back: 'stay' },
      );
    case 'failed':
      return showPopup(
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
    case 'replayLost':
      return showPopup(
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
