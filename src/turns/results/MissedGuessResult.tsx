import type { GameModel } from '../../data/games/GameModel';
import { goHomeFromGame } from '../../services/home/homeNavigation';
import { useBloc } from '../../state/useBloc';
import { LostStreak, MissedGuess } from '../../ui/celebration/MissedGuess';
import { ellipsize } from '../../ui/text';
import type { StreakChange } from './streakChange';
import { missedResultTurnStatus } from './turnStatus';

interface MissedGuessResultProps {
  readonly game: GameModel;
  /** True for the artist, who sees the result after the playback. */
  readonly isArtist?: boolean;
  readonly word: string;
  readonly streak: StreakChange;
  readonly onContinue: () => unknown;
}

/** Result screen after the guesser of a game of two has given up. */
export function MissedGuessResult({
  game,
  isArtist = false,
  word,
  streak,
  onContinue,
}: MissedGuessResultProps) {
  useBloc(game);
  const { drawsNext, ...next } = missedResultTurnStatus(game);
  return (
    <MissedGuess
      word={word}
      loss={<LostStreak {...streak} />}
      next={next}
      onContinue={onContinue}
      onSkip={drawsNext ? goHomeFromGame : undefined}
    >
      {isArtist
        ? `${ellipsize(game.opponentName, 20)} could not guess your drawing`
        : "You couldn't guess the drawing correctly!"}
    </MissedGuess>
  );
}
