import { useState } from 'react';
import { DrawingToolsBloc } from '../../drawing/tools/DrawingToolsBloc';
import { BusyOverlay } from '../../games/BusyOverlay';
import { GameHeader } from '../../games/GameHeader';
import { MatchSearchOverlay } from '../../games/MatchSearchOverlay';
import { InventoryService } from '../../registry/contracts/InventoryService';
import { service } from '../../registry/services';
import { goHome, HomeTab } from '../../services/games/gameNavigation';
import { useBloc } from '../../state/useBloc';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import { appNavigator, type PageProps } from '../../ui/navigation/Navigator';
import { useBackHandler, useHolder } from '../../ui/navigation/pageHooks';
import { AfterSendOverlay } from '../sent/AfterSendOverlay';
import { useMoveFailure } from '../useMoveFailure';
import { usePreparedEnd } from '../usePreparedEnd';
import { askToQuitDrawing } from './askToQuitDrawing';
import { DrawBloc, type DrawScreenState } from './DrawBloc';
import { DrawIntroCard } from './DrawIntroCard';
import styles from './DrawPage.module.css';
import { DrawScreenBody } from './DrawScreenBody';

const leave = () => goHome(HomeTab.games, true);

/** The player draws a word for the opponent of a one-to-one game. */
export default function DrawPage({ args: [game, word, isRandomMatch, isNewGame] }: PageProps<'/draw'>) {
  const bloc = useHolder(() => new DrawBloc({ game, word, isRandomMatch, isNewGame }));
  const tools = useHolder(() => new DrawingToolsBloc(service(InventoryService).states));
  // A first drawing has a guide instead.
  const [isIntroduced] = useState(bloc.state.type === 'initial');
  useBackHandler(() => {
    if (isOnBoard(bloc.state)) askToQuitDrawing(leave);
    return true;
  });
  usePreparedEnd('drawing');
  // The parts listen for themselves: the page is too large to be rendered at each step.
  return (
    <ScreenBackground className={styles.page}>
      <GameHeader
        game={game}
        onBack={() => askToQuitDrawing(leave)}
        subtitle={isRandomMatch ? 'Finish drawing to match' : undefined}
      />
      <DrawScreenBody bloc={bloc} tools={tools} />
      {isIntroduced && <DrawIntroCard word={word.word} game={game} />}
      <DrawOutcome bloc={bloc} />
    </ScreenBackground>
  );
}

/** While a drawing is sent or gone there is nothing to lose by leaving. */
function isOnBoard({ type }: DrawScreenState): boolean {
  return !['saving', 'finish', 'findOpponent', 'matchFound', 'matchNotFound'].includes(type);
}

/** What lies over the board when the drawing is sent. */
function DrawOutcome({ bloc }: { readonly bloc: DrawBloc }) {
  const state = useBloc(bloc);
  useMoveFailure(state, () => bloc.add({ type: 'SendDrawingEvent' }), {
    title: 'Your drawing is still here',
    message: 'It could not be sent. Check your connection and send it again.',
    buttonLabel: 'Send again',
    secondaryLabel: 'Back to it',
    onSecondary: () => bloc.add({ type: 'KeepDrawingEvent' }),
  });
  switch (state.type) {
    case 'saving':
      return <BusyOverlay text="Sending" />;
    case 'finish':
      return <AfterSendOverlay game={bloc.turn.game} sent={state} />;
    case 'findOpponent':
    case 'matchNotFound':
      return <MatchSearchOverlay search={state} />;
    case 'matchFound': {
      const guess = () => void appNavigator.replace('/guess', [state.game, state.drawing]);
      return <MatchSearchOverlay search={{ type: 'matchFound', game: state.game, onGuess: guess }} />;
    }
    default:
      return null;
  }
}
