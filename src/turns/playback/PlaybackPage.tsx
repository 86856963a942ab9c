import { useRef } from 'react';
import { DrawingBoardView } from '../../drawing/DrawingBoardView';
import { BusyOverlay } from '../../games/BusyOverlay';
import { GameHeader } from '../../games/GameHeader';
import { AnswerRow } from '../../guessing/board/AnswerRow';
import { PlaybackSkipButton } from '../../guessing/board/boardButtons';
import { TileGrid } from '../../guessing/board/TileGrid';
import { goHome, HomeTab } from '../../services/games/gameNavigation';
import { useBloc } from '../../state/useBloc';
import { DepthButton } from '../../ui/buttons/DepthButton';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import type { PageProps } from '../../ui/navigation/Navigator';
import { useBackHandler, useHolder } from '../../ui/navigation/pageHooks';
import { CorrectGuessResult } from '../results/CorrectGuessResult';
import { MissedGuessResult } from '../results/MissedGuessResult';
import { useMoveFailure } from '../useMoveFailure';
import { PlaybackBloc } from './PlaybackBloc';

const nothing = () => {};

/** How the opponent guessed the player's drawing. */
export default function PlaybackPage({ args: [game, drawing, record] }: PageProps<'/playback'>) {
  const bloc = useHolder(() => new PlaybackBloc(game, drawing, record));
  const state = useBloc(bloc);
  const paper = useRef<HTMLDivElement>(null);
  useBackHandler(() => {
    goHome(HomeTab.games, true);
    return true;
  });
  useMoveFailure(state, () => bloc.add({ type: 'PlaybackSaveEvent' }));
  const goOn = () => bloc.add({ type: 'PlaybackContinueEvent' });
  const tiles = { stage: bloc.stage, onTapSlot: nothing, onTapPoolTile: nothing, onDropTile: nothing };
  const { previousStreak = 0 } = record.result ?? {};
  const watch = () => {
    const { clientWidth: width = 390, clientHeight: height = 405 } = paper.current ?? {};
    bloc.add({ type: 'PlaybackStartEvent', size: { width, height } });
  };

  return (
    <ScreenBackground>
      <GameHeader game={game} />
      <div ref={paper} style={{ background: '#fff', height: 405 }}>
        <DrawingBoardView board={bloc.replay} width={390} height={405} />
      </div>
      <AnswerRow {...tiles} draggable={false} />
      <TileGrid {...tiles} />
      <PlaybackSkipButton onTap={() => bloc.add({ type: 'PlaybackFastForwardEvent' })} />
      {state.type === 'initial' && (
        <div style={{ position: 'absolute', inset: 0, background: '#000' }}>
          <DepthButton label="WATCH PLAYBACK" onTap={watch} />
          <DepthButton label="Skip Now" onTap={() => bloc.add({ type: 'PlaybackSkipEvent' })} />
        </div>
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
