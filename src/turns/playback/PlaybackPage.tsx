import { useEffect } from 'react';
import { DrawingBoardView } from '../../drawing/DrawingBoardView';
import { GameHeader } from '../../games/GameHeader';
import { AnswerRow } from '../../guessing/board/AnswerRow';
import { PlaybackSkipButton } from '../../guessing/board/boardButtons';
import { DrawingPaper } from '../../guessing/board/DrawingPaper';
import { TileGrid } from '../../guessing/board/TileGrid';
import { usePauseWhileCovered } from '../../rounds/usePauseWhileCovered';
import { usePreparedEnd } from '../../rounds/usePreparedEnd';
import { useRoundFailure } from '../../rounds/useRoundFailure';
import { useRoundState } from '../../rounds/useRoundState';
import { goHomeFromGame } from '../../services/home/homeNavigation';
import { useUnfinishedTurn } from '../../services/turns/unfinishedTurn';
import { useBloc } from '../../state/useBloc';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import { BusyOverlay } from '../../ui/loading/BusyOverlay';
import type { PageProps } from '../../ui/navigation/Navigator';
import { useBackHandler, useHolder } from '../../ui/navigation/pageHooks';
import { CorrectGuessResult } from '../results/CorrectGuessResult';
import { MissedGuessResult } from '../results/MissedGuessResult';
import { streakChange, watchedStreak } from '../results/streakChange';
import { TurnCoins } from '../results/TurnCoins';
import { PlaybackBloc } from './PlaybackBloc';
import { PlaybackIntro } from './PlaybackIntro';
import styles from './PlaybackPage.module.css';

const nothing = () => {};

/** Shows how the opponent guessed the player's drawing. */
export default function PlaybackPage({ args: [game, drawing, record] }: PageProps<'/playback'>) {
  const bloc = useHolder(() => new PlaybackBloc(game, drawing, record));
  useBackHandler(() => {
    goHomeFromGame();
    return true;
  });
  usePauseWhileCovered(
    () => bloc.add({ type: 'PlaybackPauseEvent' }),
    () => bloc.add({ type: 'PlaybackResumeEvent' }),
  );
  usePreparedEnd('guess');
  const tiles = { stage: bloc.stage, onTapSlot: nothing, onTapPoolTile: nothing, onDropTile: nothing };

  return (
    <ScreenBackground className={styles.page}>
      <GameHeader game={game} coins={<PlaybackCoins bloc={bloc} />} />
      <DrawingPaper drawing={(size) => <DrawingBoardView board={bloc.replay} {...size} />} />
      <div className={styles.controls}>
        <AnswerRow {...tiles} draggable={false} />
        <div className={styles.letters} inert>
          <TileGrid {...tiles} />
        </div>
        <PlaybackSkipButton onTap={() => bloc.add({ type: 'PlaybackFastForwardEvent' })} />
      </div>
      <PlaybackOverlay bloc={bloc} />
    </ScreenBackground>
  );
}

function PlaybackCoins({ bloc }: { readonly bloc: PlaybackBloc }) {
  return <TurnCoins isOver={useBloc(bloc, ({ type }) => type !== 'initial' && type !== 'start')} />;
}

/** Covers the board before and after the playback. */
function PlaybackOverlay({ bloc }: { readonly bloc: PlaybackBloc }) {
  const { state, isLoading } = useRoundState(bloc);
  const isClosed = useBloc(bloc.game, () => bloc.game.closedBecause !== undefined);
  const isOver = isClosed || ['win', 'giveUp', 'saveFailed'].includes(state.type);
  // The opponent's next drawing often arrives now. PLAY in its banner must not start the playback again.
  useUnfinishedTurn(bloc.game.opponentId, isOver);
  const opponentName = useBloc(bloc.game, () => bloc.game.opponentName);
  // The player has handed the turn back on another phone, and was paid there.
  const isOverElsewhere = state.type === 'saveFailed' && state.outcome === 'movedOn';
  useEffect(() => {
    if (isOverElsewhere) bloc.add({ type: 'ContinueEvent' });
  }, [isOverElsewhere, bloc]);
  useRoundFailure(isOverElsewhere ? undefined : state, () => bloc.add({ type: 'SaveAgainEvent' }));
  return (
    <>
      <PlaybackIntro
        choice={state.type === 'initial' ? 'open' : bloc.isWatched ? 'watched' : 'skipped'}
        opponentId={bloc.game.opponentId}
        opponentName={opponentName}
        drawing={bloc.drawing}
        onWatch={() => bloc.add({ type: 'PlaybackStartEvent' })}
        onSkip={() => bloc.add({ type: 'PlaybackSkipEvent' })}
      />
      <PlaybackEnd bloc={bloc} state={state} />
      {isLoading && <BusyOverlay text="" />}
    </>
  );
}

function PlaybackEnd({
  bloc,
  state,
}: {
  readonly bloc: PlaybackBloc;
  readonly state: PlaybackBloc['state'];
}) {
  const { game, drawing, record } = bloc;
  const goOn = () => bloc.add({ type: 'ContinueEvent' });
  switch (state.type) {
    case 'saving':
      return <BusyOverlay text="" />;
    case 'win':
      return (
        <CorrectGuessResult
          game={game}
          isArtist
          coins={state.coins}
          streak={watchedStreak(record, game.game?.streak ?? 0)}
          onContinue={goOn}
        />
      );
    case 'giveUp':
      return (
        <MissedGuessResult
          game={game}
          isArtist
          word={drawing.meta.word.word}
          streak={streakChange(record)}
          onContinue={goOn}
        />
      );
    default:
      return null;
  }
}
