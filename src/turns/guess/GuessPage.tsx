import { useCallback } from 'react';
import { BusyOverlay } from '../../games/BusyOverlay';
import { GameHeader } from '../../games/GameHeader';
import { useBloc } from '../../state/useBloc';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import type { PageProps } from '../../ui/navigation/Navigator';
import { useBackHandler, useHolder } from '../../ui/navigation/pageHooks';
import { CorrectGuessResult } from '../results/CorrectGuessResult';
import { MissedGuessResult } from '../results/MissedGuessResult';
import { TurnCoins } from '../results/TurnCoins';
import { useMoveFailure } from '../useMoveFailure';
import { usePauseWhileCovered } from '../usePauseWhileCovered';
import { usePreparedEnd } from '../usePreparedEnd';
import { useTurnState } from '../useTurnState';
import { askToGiveUp } from './askToGiveUp';
import { GuessBloc } from './GuessBloc';
import { GuessBoard } from './GuessBoard';
import styles from './GuessPage.module.css';

/** Watch the opponent's drawing grow and find its word. */
export default function GuessPage({ args: [game, drawing] }: PageProps<'/guess'>) {
  const bloc = useHolder(() => new GuessBloc(game, drawing));
  const leave = useCallback(() => askToGiveUp(bloc), [bloc]);
  useBackHandler(() => {
    void leave();
    return true;
  });
  usePauseWhileCovered(
    () => bloc.add({ type: 'GuessPauseEvent' }),
    () => bloc.add({ type: 'GuessResumeEvent' }),
  );
  usePreparedEnd('guess');
  // The parts listen for themselves: the page is too large to be rendered between two letters.
  return (
    <ScreenBackground className={styles.page}>
      <GameHeader game={game} onBack={leave} coins={<GuessCoins bloc={bloc} />} />
      <GuessBoard bloc={bloc} onClose={leave} />
      <GuessOutcome bloc={bloc} />
    </ScreenBackground>
  );
}

function GuessCoins({ bloc }: { readonly bloc: GuessBloc }) {
  return <TurnCoins isOver={useBloc(bloc, ({ type }) => type !== 'start' && type !== 'chooseSlot')} />;
}

/** What lies over the board when the turn has ended. */
function GuessOutcome({ bloc }: { readonly bloc: GuessBloc }) {
  const { state, isLoading } = useTurnState(bloc);
  useMoveFailure(state, () => bloc.add({ type: 'GuessSaveEvent' }));
  return (
    <>
      <GuessEnd bloc={bloc} state={state} />
      {isLoading && <BusyOverlay text="" />}
    </>
  );
}

function GuessEnd({ bloc, state }: { readonly bloc: GuessBloc; readonly state: GuessBloc['state'] }) {
  const { game, drawing } = bloc;
  const goOn = () => bloc.add({ type: 'GuessContinueEvent' });
  switch (state.type) {
    case 'saving':
      return <BusyOverlay text="Saving" />;
    case 'win':
      return <CorrectGuessResult game={game} {...state.reward} streak={state.streak} onContinue={goOn} />;
    case 'giveUp':
      return (
        <MissedGuessResult
          game={game}
          word={drawing.meta.word.word}
          lostStreak={state.lostStreak}
          onContinue={goOn}
        />
      );
    default:
      return null;
  }
}
