import { useCallback } from 'react';
import { SadPencilPicture } from '../../drawScreen/askToQuitDrawing';
import { GameChatButton } from '../../games/chat/GameChatButton';
import { GameHeader } from '../../games/GameHeader';
import { askToGiveUp } from '../../guessing/askToGiveUp';
import { boardPage } from '../../guessing/board/GuessBoardBody';
import { GuessBoard } from '../../guessing/GuessBoard';
import { useOnlyTab } from '../../rounds/useOnlyTab';
import { usePauseWhileCovered } from '../../rounds/usePauseWhileCovered';
import { usePreparedEnd } from '../../rounds/usePreparedEnd';
import { useRoundFailure } from '../../rounds/useRoundFailure';
import { useRoundState } from '../../rounds/useRoundState';
import { goHomeFromGame } from '../../services/home/homeNavigation';
import { type TurnChoice, useUnfinishedTurn } from '../../services/turns/unfinishedTurn';
import { useBloc } from '../../state/useBloc';
import { ScreenBackground } from '../../ui/frame/ScreenBackground';
import { BusyOverlay } from '../../ui/loading/BusyOverlay';
import type { PageProps } from '../../ui/navigation/Navigator';
import { useBackHandler, useHolder } from '../../ui/navigation/pageHooks';
import { ConfirmPopup } from '../../ui/overlays/ConfirmPopup';
import { showPopup } from '../../ui/overlays/showPopup';
import { ClosedGame } from '../ClosedGame';
import { CorrectGuessResult } from '../results/CorrectGuessResult';
import { MissedGuessResult } from '../results/MissedGuessResult';
import { TurnCoins } from '../results/TurnCoins';
import { GameGuess } from './GameGuess';
import { StreakBadge } from './StreakBadge';

/** The player watches the replay of the opponent's drawing and guesses its word. */
export default function GuessPage({ args: [game, drawing] }: PageProps<'/guess'>) {
  const guess = useHolder(() => new GameGuess(game, drawing));
  const { round } = guess;
  const leave = useCallback(
    () =>
      askToGiveUp(guess, {
        message: 'If you give up, you will lose your streak!',
        picture: <StreakBadge streak={guess.streak} />,
        onLater: goHomeFromGame,
      }),
    [guess],
  );
  useBackHandler(() => {
    void leave();
    return true;
  });
  usePauseWhileCovered(
    () => round.add({ type: 'GuessPauseEvent', cover: 'page' }),
    () => round.add({ type: 'GuessResumeEvent', cover: 'page' }),
  );
  usePreparedEnd('guess');
  useOnlyTab(guess.draft, 'guess', () => round.canGiveUp);
  // Each part subscribes by itself: rendering the whole page after every letter would be slow.
  return (
    <ScreenBackground className={boardPage}>
      <GameHeader game={game} onBack={leave} coins={<GuessCoins guess={guess} />}>
        <GameChatButton game={game} />
      </GameHeader>
      <Board guess={guess} onClose={leave} />
      <GuessOutcome guess={guess} />
    </ScreenBackground>
  );
}

/**
 * Asks before another turn opens, for example by a notification. The guess is saved, but the player may prefer to
 * finish it first.
 */
function askToInterrupt({ stay, leave }: TurnChoice): void {
  showPopup(
    <ConfirmPopup
      title="Guessing in progress!"
      message="Your letters stay where they are until you come back"
      picture={<SadPencilPicture />}
      cancelLabel="Later"
      onCancel={leave}
      confirmLabel="Play On"
      onConfirm={stay}
    />,
  );
}

interface PartProps {
  readonly guess: GameGuess;
}

function GuessCoins({ guess }: PartProps) {
  return <TurnCoins isOver={useBloc(guess.round, ({ type }) => type !== 'start' && type !== 'chooseSlot')} />;
}

function Board({ guess, onClose }: PartProps & { readonly onClose: () => void }) {
  const artistName = useBloc(guess.game, () => guess.game.opponentName);
  const coach = useBloc(guess.coach);
  return <GuessBoard round={guess.round} artistName={artistName} coach={coach} onClose={onClose} />;
}

/** Covers the board when the turn has ended. */
function GuessOutcome({ guess }: PartProps) {
  const { state, isLoading } = useRoundState(guess.round);
  const isOver = state.type !== 'start' && state.type !== 'chooseSlot';
  useUnfinishedTurn(guess.game.opponentId, isOver, askToInterrupt);
  useRoundFailure(state, () => guess.round.add({ type: 'SaveAgainEvent' }));
  return (
    <>
      <GuessEnd guess={guess} state={state} />
      {isLoading && <BusyOverlay text="" />}
    </>
  );
}

function GuessEnd({ guess, state }: PartProps & { readonly state: GameGuess['round']['state'] }) {
  const { game, round } = guess;
  const goOn = () => round.add({ type: 'ContinueEvent' });
  switch (state.type) {
    case 'start':
    case 'chooseSlot':
      return <ClosedGame game={game} isWanted={() => guess.isWanted} onLeave={guess.draft.remove} />;
    case 'saving':
      return <BusyOverlay text="Saving" />;
    case 'win':
      return <CorrectGuessResult game={game} {...state.reward} streak={state.streak} onContinue={goOn} />;
    case 'giveUp':
      return (
        <MissedGuessResult
          game={game}
          word={round.drawing.meta.word.word}
          streak={state.streak}
          onContinue={goOn}
        />
      );
    default:
      return null;
  }
}
