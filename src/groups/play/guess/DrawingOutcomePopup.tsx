import { useEffect } from 'react';
import { PlayerPhoto } from '../../../profile/PlayerPhoto';
import { OwnPlayer } from '../../../registry/contracts/OwnPlayer';
import { service } from '../../../registry/services';
import { useUnfinishedTurn } from '../../../services/turns/unfinishedTurn';
import { useBloc } from '../../../state/useBloc';
import { AppPopup } from '../../../ui/overlays/AppPopup';
import { PopupHere } from '../../../ui/overlays/PopupHere';
import type { GroupGuess } from './GroupGuess';
import { GuesserName } from './GuesserName';
import { LossPopup } from './LossPopup';

/** Interrupts the guess when another member has solved the drawing or it can't be won any more. */
export function DrawingOutcomePopup({ guess }: { readonly guess: GroupGuess }) {
  const { round, news } = guess;
  const { outcome, isTold } = useBloc(news);
  const { firstGuess } = news.guesses;
  // If the player was first on another phone, `GroupGuess` ends the round instead.
  const isDue = outcome !== 'open' && !isTold && firstGuess !== service(OwnPlayer).playerId;
  useEffect(() => {
    if (isDue) round.add({ type: 'GuessPauseEvent', cover: 'news' });
  }, [isDue, round]);
  // Once nobody can win the drawing, whatever opens now replaces this turn without a question.
  useUnfinishedTurn(undefined, !isDue || outcome === 'won');
  if (!isDue) return null;
  if (outcome !== 'won') {
    return <LossPopup groupId={guess.group.id} outcome={outcome} onOkay={() => guess.end('usedUp')} />;
  }
  return (
    <PopupHere>
      <AppPopup
        topView={<PlayerPhoto playerId={firstGuess} size={80} />}
        title="Too Late!"
        message={
          <>
            <GuesserName playerId={firstGuess} longest={14} /> beat you to the first guess.
            <br />
            Continue guessing & earn XP?
          </>
        }
        height={250}
        buttonLabel="GUESS"
        onButton={() => {
          news.add({ type: 'ToldEvent' });
          round.add({ type: 'GuessResumeEvent', cover: 'news' });
        }}
        secondaryLabel="GIVE UP"
        onSecondary={() => guess.end('skipped')}
      />
    </PopupHere>
  );
}
