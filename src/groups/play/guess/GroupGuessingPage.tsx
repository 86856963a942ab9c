import { useCallback } from 'react';
import { GroupChatButton } from '../../../chat/GroupChatButton';
import { askToGiveUp } from '../../../guessing/askToGiveUp';
import { boardPage } from '../../../guessing/board/GuessBoardBody';
import { GuessBoard } from '../../../guessing/GuessBoard';
import { GroupHeader } from '../../../profile/GroupHeader';
import { usePlayerName } from '../../../profile/PlayerName';
import { useOnlyTab } from '../../../rounds/useOnlyTab';
import { usePauseWhileCovered } from '../../../rounds/usePauseWhileCovered';
import { usePreparedEnd } from '../../../rounds/usePreparedEnd';
import { useRoundFailure } from '../../../rounds/useRoundFailure';
import { useRoundState } from '../../../rounds/useRoundState';
import { openGroupHomeScreen } from '../../../services/groups/groupNavigation';
import { GroupBackground } from '../../../ui/frame/ScreenBackground';
import { BusyOverlay } from '../../../ui/loading/BusyOverlay';
import type { PageProps } from '../../../ui/navigation/Navigator';
import { useBackHandler, useHolder } from '../../../ui/navigation/pageHooks';
import { useGroup } from '../../membership/useGroup';
import { usePlayGuard } from '../usePlayGuard';
import { usePlayIn } from '../usePlayIn';
import { DrawingOutcomePopup } from './DrawingOutcomePopup';
import { GiveUpPointsBadge } from './GiveUpPointsBadge';
import { GroupGuess } from './GroupGuess';
import { GroupGuessCelebration } from './GroupGuessCelebration';
import { GroupGuessMissedPopup } from './GroupGuessMissedPopup';

/** A member watches the replay of another member's drawing and tries to guess it first. */
export default function GroupGuessingPage({ args: [first, drawing] }: PageProps<'/groupGuessingScreen'>) {
  const guess = useHolder(() => new GroupGuess(first, drawing));
  const group = useGroup(first);
  const artistName = usePlayerName(drawing.playerId);
  const { round } = guess;
  const leave = useCallback(() => leaveGuess(guess), [guess]);
  useBackHandler(() => {
    leave();
    return true;
  });
  usePauseWhileCovered(
    () => round.add({ type: 'GuessPauseEvent', cover: 'page' }),
    () => round.add({ type: 'GuessResumeEvent', cover: 'page' }),
  );
  usePreparedEnd('groupGuess');
  useOnlyTab(guess.draft, 'guess', () => round.canGiveUp);
  return (
    <GroupBackground className={boardPage}>
      <GroupHeader group={group} onBack={leave}>
        <GroupChatButton group={group} />
      </GroupHeader>
      <GuessBoard round={round} artistName={artistName} onClose={leave} />
      <GuessOutcome guess={guess} />
    </GroupBackground>
  );
}

/** Asks before the player gives up, which costs points until a member has solved the drawing. */
function leaveGuess(guess: GroupGuess): void {
  const { round, news, group } = guess;
  if (!round.canGiveUp) return;
  if (news.state.outcome !== 'open') {
    openGroupHomeScreen(group);
    return;
  }
  const { points, attemptsUsedUp } = news.priceOfGivingUp;
  void askToGiveUp(guess, {
    message: attemptsUsedUp
      ? 'If you give up the drawing, the group streak will break'
      : 'You will lose Points if you give up this drawing',
    picture: <GiveUpPointsBadge groupId={group.id} points={points} />,
    onLater: () => openGroupHomeScreen(group),
  });
}

/** Covers the board when another member was faster or the guess has ended. */
function GuessOutcome({ guess }: { readonly guess: GroupGuess }) {
  const { round } = guess;
  const { state, isLoading } = useRoundState(round);
  usePlayIn(guess.drawing.groupId, guess.drawing.slotId);
  usePlayGuard('guessing', guess.drawing.id, state.type === 'win' || state.type === 'miss');
  // A group refuses only guesses of players who aren't in it any more. `useGroup` tells them.
  const isOut = state.type === 'saveFailed' && state.outcome === 'movedOn';
  useRoundFailure(isOut ? undefined : state, () => round.add({ type: 'SaveAgainEvent' }), {
    secondaryLabel: 'Leave',
    onSecondary: () => openGroupHomeScreen(guess.group),
  });
  const goOn = () => round.add({ type: 'ContinueEvent' });
  switch (state.type) {
    case 'start':
    case 'chooseSlot':
      return <DrawingOutcomePopup guess={guess} />;
    case 'saving':
      return <BusyOverlay text="Saving" />;
    case 'win':
      return (
        <>
          <GroupGuessCelebration guess={guess} end={state} onContinue={goOn} />
          {isLoading && <BusyOverlay text="" />}
        </>
      );
    case 'miss':
      return <GroupGuessMissedPopup guess={guess} end={state} onContinue={goOn} />;
    default:
      return null;
  }
}
