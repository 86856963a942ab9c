import { DrawingBoardView } from '../../drawing/DrawingBoardView';
import { BusyOverlay } from '../../games/BusyOverlay';
import { GameHeader } from '../../games/GameHeader';
import { AnswerRow } from '../../guessing/board/AnswerRow';
import { PlaybackSkipButton } from '../../guessing/board/boardButtons';
import { DrawingPaper } from '../../guessing/board/DrawingPaper';
import { TileGrid } from '../../guessing/board/TileGrid';
import { goHome, HomeTab } from '../../services/games/gameNavigation';
import { useBloc } from '../../state/useBloc';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import type { PageProps } from '../../ui/navigation/Navigator';
import { useBackHandler, useHolder } from '../../ui/navigation/pageHooks';
import { CorrectGuessResult } from '../results/CorrectGuessResult';
import { MissedGuessResult } from '../results/MissedGuessResult';
import { useHeldCoins } from '../results/useHeldCoins';
import { useMoveFailure } from '../useMoveFailure';
import { usePauseWhileCovered } from '../usePauseWhileCovered';
import { PlaybackBloc } from './PlaybackBloc';
import { PlaybackIntro } from './PlaybackIntro';
import styles from './PlaybackPage.module.css';

const nothing = () => {};

/** How the opponent guessed the player's drawing. */
export default function PlaybackPage({ args: [game, drawing, record] }: PageProps<'/playback'>) {
  const bloc = useHolder(() => new PlaybackBloc(game, drawing, record));
  const state = useBloc(bloc);
  useBloc(game);
  useBackHandler(() => {
    goHome(HomeTab.games, true);
    return true;
  });
  usePauseWhileCovered(
    () => bloc.add({ type: 'PlaybackPauseEvent' }),
    () => bloc.add({ type: 'PlaybackResumeEvent' }),
  );
  useMoveFailure(state, () => bloc.add({ type: 'PlaybackSaveEvent' }));
  const coins = useHeldCoins(state.type !== 'initial' && state.type !== 'start');
  const goOn = () => bloc.add({ type: 'PlaybackContinueEvent' });
  const tiles = { stage: bloc.stage, onTapSlot: nothing, onTapPoolTile: nothing, onDropTile: nothing };
  const { previousStreak = 0 } = record.result ?? {};

  return (
    <ScreenBackground className={styles.page}>
      <GameHeader game={game} coins={coins} />
      <DrawingPaper drawing={(size) => <DrawingBoardView board={bloc.replay} {...size} />} />
      <div className={styles.controls}>
        <AnswerRow {...tiles} draggable={false} />
        <div className={styles.letters}>
          <TileGrid {...tiles} />
        </div>
        <PlaybackSkipButton onTap={() => bloc.add({ type: 'PlaybackFastForwardEvent' })} />
      </div>
      {(state.type === 'initial' || state.type === 'skipped') && (
        <PlaybackIntro
          opponentName={game.opponentName}
          drawing={drawing}
          onWatch={() => bloc.add({ type: 'PlaybackStartEvent' })}
          onSkip={() => bloc.add({ type: 'PlaybackSkipEvent' })}
        />
      )}
      {(state.type === 'loading' || state.type === 'saving') && <BusyOverlay text="" />}
      {state.type === 'win' && (
        <CorrectGuessResult
          game={game}
          isArtist
          coins={state.coins}
          streak={{ before: previousStreak, after: game.game?.streak ?? 0 }}
          onContinue={goOn}
        />
      )}
      {state.type === 'giveUp' && (
        <MissedGuessResult
          game={game}
          isArtist
          word={drawing.meta.word.word}
          lostStreak={previousStreak}
          onContinue={goOn}
        />
      )}
    </ScreenBackground>
  );
}
