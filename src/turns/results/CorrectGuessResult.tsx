import type { GameModel } from '../../data/games/GameModel';
import type { ProgressResult } from '../../registry/contracts/LevelProgressionService';
import { useBloc } from '../../state/useBloc';
import { GuessCelebration } from '../../ui/celebration/GuessCelebration';
import { useCoinPrize, type WonCoins } from '../../ui/celebration/useCoinPrize';
import { ellipsize } from '../../ui/text';
import type { StreakChange } from './streakChange';
import { turnCardTexts } from './turnStatus';

interface CorrectGuessResultProps {
  readonly game: GameModel;
  /** True for the artist, who sees the result after the playback. */
  readonly isArtist?: boolean;
  readonly coins: WonCoins;
  readonly progress?: ProgressResult;
  readonly streak: StreakChange;
  readonly onContinue: () => unknown;
}

/** Result screen after a right guess in a game of two. */
export function CorrectGuessResult({ game, isArtist = false, coins, ...result }: CorrectGuessResultProps) {
  // Renders again when the opponent plays in the meantime, since the button then opens another turn.
  useBloc(game);
  const next = turnCardTexts(game, isArtist);
  const prize = useCoinPrize(coins, result.progress?.gained);
  const title = isArtist
    ? `${ellipsize(game.opponentName, 20)} guessed your drawing correctly`
    : 'You guessed the drawing correctly';
  return <GuessCelebration title={title} prize={prize} next={next} {...result} />;
}
