import { useMemo, useState } from 'react';
import { map, of } from 'rxjs';
import { PlayerPhoto } from '../../../profile/PlayerPhoto';
import { useEndWhenCovered } from '../../../rounds/useEndWhenCovered';
import { useStream } from '../../../state/useBloc';
import { GuessCelebration } from '../../../ui/celebration/GuessCelebration';
import { AppPopup } from '../../../ui/overlays/AppPopup';
import { PopupHere } from '../../../ui/overlays/PopupHere';
import { CanvasTurnOverlay } from '../draw/CanvasTurnOverlay';
import type { GroupGuess, GroupGuessWon } from './GroupGuess';
import { GuesserName } from './GuesserName';
import { LossPopup } from './LossPopup';
import { usePointsPrize } from './usePointsPrize';

interface GroupGuessCelebrationProps {
  readonly guess: GroupGuess;
  readonly end: GroupGuessWon;
  readonly onContinue: () => void;
}

/** Celebrates a right guess. If another member was faster, the player is told that first. */
export function GroupGuessCelebration(props: GroupGuessCelebrationProps) {
  const { guess, end } = props;
  const [news, setNews] = useState(end.news);
  const hear = () => setNews(undefined);
  if (!news) return <Celebration {...props} />;
  if (news !== 'won') return <LossPopup groupId={guess.group.id} outcome={news} onOkay={hear} />;
  const { firstGuess } = guess.news.guesses;
  return (
    <PopupHere>
      <AppPopup
        topView={<PlayerPhoto playerId={firstGuess} size={90} />}
        title="Too late!"
        message={
          <>
            <GuesserName playerId={firstGuess} longest={20} /> beat you to the first guess.
            <br />
            Be faster to earn points!
          </>
        }
        buttonLabel="OKAY"
        onButton={hear}
      />
    </PopupHere>
  );
}

function Celebration({ guess, end, onContinue }: GroupGuessCelebrationProps) {
  const { turn, streak, progress, isFirst, points } = end;
  // A won canvas then waits at the group's home. Here it would warn the player during the other turn, and end that too.
  useEndWhenCovered();
  const prize = usePointsPrize({
    won: isFirst ? points : undefined,
    before: guess.racePointsBefore,
    xp: progress?.gained ?? 0,
  });
  const turns = useMemo(
    () => turn?.changes.pipe(map(({ type }) => type === 'held' || type === 'leaving')) ?? of(false),
    [turn],
  );
  const isNext = useStream(turns, turn !== undefined);
  return (
    <>
      <GuessCelebration
        title="You guessed the drawing correctly"
        streak={{ ...streak, label: 'Group Streak' }}
        prize={prize}
        progress={progress}
        next={
          isNext
            ? { message: "Now it's your turn to draw!", label: 'DRAW' }
            : { message: isFirst ? '' : 'Be the first to guess to win points', label: 'OKAY' }
        }
        onContinue={onContinue}
      />
      {turn && <CanvasTurnOverlay turn={turn} />}
    </>
  );
}
