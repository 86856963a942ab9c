import type { GameModel } from '../../data/games/GameModel';
import { goHome, HomeTab } from '../../services/games/gameNavigation';
import { useBloc } from '../../state/useBloc';
import { LostStreak, MissedGuess } from '../../ui/celebration/MissedGuess';
import { ellipsize } from '../../ui/text';
import { missedResultTurnStatus } from './turnStatus';

interface MissedGuessResultProps {
  readonly game: GameModel;
  /** The artist sees it after the playback. */
  readonly isArtist?: boolean;
  readonly word: string;
  readonly lostStreak: number;
  readonly onContinue: () => unknown;
}

const skip = () => goHome(HomeTab.games, true);

/** A word that was not guessed in a game of two. */
export function MissedGuessResult({
  game,
  isArtist = false,
  word,
  lostStreak,
  onContinue,
}: MissedGuessResultProps) {
  useBloc(game);
  const { drawsNext, ...next } = missedResultTurnStatus(game);
  return (
    <MissedGuess
      word={word}
      loss={<LostStreak count={lostStreak} />}
      next={next}
      onContinue={onContinue}
      onSkip={drawsNext ? skip : undefined}
    >
      {isArtist
        ? `${ellipsize(game.opponentName, 20)} could not guess your drawing`
        : "You couldn't guess the drawing correctly!"}
    </MissedGuess>
  );
}
