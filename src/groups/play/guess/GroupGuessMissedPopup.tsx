import type { ReactNode } from 'react';
import { useBloc } from '../../../state/useBloc';
import { LostStreak, MissedGuess } from '../../../ui/celebration/MissedGuess';
import type { GroupGuess, GroupGuessMissed } from './GroupGuess';
import { GuesserName } from './GuesserName';
import { LostPoints, LostPointsNote, NothingLost } from './LostPoints';

interface GroupGuessMissedPopupProps {
  readonly guess: GroupGuess;
  readonly end: GroupGuessMissed;
  readonly onContinue: () => void;
}

/** Shows what the player and the group have lost by a missed guess. */
export function GroupGuessMissedPopup({ guess, end, onContinue }: GroupGuessMissedPopupProps) {
  const { points, lostStreak } = end;
  const { word } = guess.drawing.meta.word;
  const outcome = useBloc(guess.news, (state) => state.outcome);
  // While this is shown, others may use up the attempts or solve it. Then the player can't try again.
  const why = end.why === 'gaveUp' && (outcome === 'lost' || outcome === 'expired') ? 'usedUp' : end.why;
  const next = (message: string) => ({ next: { message, label: 'OKAY' }, onContinue });
  const beaten = (text: ReactNode) => (
    <MissedGuess word={word} loss={<NothingLost />} {...next('Be the first to guess to win points')}>
      {text}
    </MissedGuess>
  );
  switch (why) {
    case 'usedUp':
      return (
        <MissedGuess
          key={why}
          word={word}
          loss={
            <>
              <LostStreak before={lostStreak} label="Group Streak" />
              <LostPoints points={points} />
            </>
          }
          {...next('')}
        >
          {lostStreak > 0 ? 'The group streak has been broken' : 'Nobody guessed the drawing'}
        </MissedGuess>
      );
    case 'gaveUp':
      return (
        <MissedGuess
          loss={<LostPointsNote points={points} />}
          {...next(outcome === 'open' ? 'You can try guessing again' : '')}
        >
          You couldn't guess the drawing correctly
        </MissedGuess>
      );
    case 'skipped':
      return beaten("You didn't guess the drawing!");
    case 'beaten':
      return beaten(
        <span>
          <GuesserName playerId={guess.news.guesses.firstGuess} longest={14} /> beat you to the first guess
        </span>,
      );
  }
}
