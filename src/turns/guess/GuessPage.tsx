import { DrawingBoardView } from '../../drawing/DrawingBoardView';
import { BusyOverlay } from '../../games/BusyOverlay';
import { GameHeader } from '../../games/GameHeader';
import { CoachHand } from '../../guessing/board/CoachHand';
import { GuessBoardBody } from '../../guessing/board/GuessBoardBody';
import { useOwnedPowerUps } from '../../guessing/board/useOwnedPowerUps';
import { useBloc } from '../../state/useBloc';
import { GuessingHeader } from '../../ui/frame/HeaderPill';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import type { PageProps } from '../../ui/navigation/Navigator';
import { useBackHandler, useHolder } from '../../ui/navigation/pageHooks';
import { ellipsize } from '../../ui/text';
import { CorrectGuessResult } from '../results/CorrectGuessResult';
import { MissedGuessResult } from '../results/MissedGuessResult';
import { useHeldCoins } from '../results/useHeldCoins';
import { useMoveFailure } from '../useMoveFailure';
import { usePauseWhileCovered } from '../usePauseWhileCovered';
import { askToGiveUp } from './askToGiveUp';
import { GuessBloc } from './GuessBloc';
import styles from './GuessPage.module.css';

const longestName = 15;

/** Watch the opponent's drawing grow and find its word. */
export default function GuessPage({ args: [game, drawing] }: PageProps<'/guess'>) {
  const bloc = useHolder(() => new GuessBloc(game, drawing));
  const state = useBloc(bloc);
  useBloc(game);
  const coach = useBloc(bloc.coach);
  const owned = useOwnedPowerUps();
  const leave = () => askToGiveUp(bloc);
  useBackHandler(() => {
    void leave();
    return true;
  });
  usePauseWhileCovered(
    () => bloc.add({ type: 'GuessPauseEvent' }),
    () => bloc.add({ type: 'GuessResumeEvent' }),
  );
  useMoveFailure(state, () => bloc.add({ type: 'GuessSaveEvent' }));
  const coins = useHeldCoins(state.type !== 'start' && state.type !== 'useBullseye');
  const goOn = () => bloc.add({ type: 'GuessContinueEvent' });

  return (
    <ScreenBackground className={styles.page}>
      <GameHeader game={game} onBack={leave} coins={coins} />
      <GuessBoardBody
        stage={bloc.stage}
        title={
          <GuessingHeader
            before="You are guessing"
            name={`${ellipsize(game.opponentName, longestName)}'s`}
            after="drawing"
          />
        }
        drawing={(size) => <DrawingBoardView board={bloc.replay} {...size} />}
        owned={owned}
        onTapPoolTile={(index) => bloc.add({ type: 'GuessPlaceLetterEvent', index })}
        onTapSlot={(slot) => bloc.add({ type: 'GuessRecallLetterEvent', slot })}
        onDropTile={(from, to) => bloc.add({ type: 'GuessSwapTilesEvent', from, to })}
        onShuffle={() => bloc.add({ type: 'GuessShuffleEvent' })}
        onRecall={() => bloc.add({ type: 'GuessRecallAllEvent' })}
        onHint={() => bloc.add({ type: 'GuessHintEvent' })}
        onBullseye={() => bloc.add({ type: 'GuessBullseyeEvent' })}
        onBomb={() => bloc.add({ type: 'GuessBombEvent' })}
        onFastForward={() => bloc.add({ type: 'GuessFastForwardEvent' })}
        onClose={leave}
        onChooseSlot={
          state.type === 'useBullseye'
            ? (slot) => bloc.add({ type: 'GuessBullseyeSlotEvent', slot })
            : undefined
        }
        onNudgeOff={coach.nudge ? () => bloc.add({ type: 'GuessNudgeOffEvent' }) : undefined}
        coach={coach.hand && <CoachHand />}
      />
      {state.type === 'saving' && <BusyOverlay text="Saving" />}
      {state.type === 'loading' && <BusyOverlay text="" />}
      {state.type === 'win' && (
        <CorrectGuessResult game={game} {...state.reward} streak={state.streak} onContinue={goOn} />
      )}
      {state.type === 'giveUp' && (
        <MissedGuessResult
          game={game}
          word={drawing.meta.word.word}
          lostStreak={state.lostStreak}
          onContinue={goOn}
        />
      )}
    </ScreenBackground>
  );
}
