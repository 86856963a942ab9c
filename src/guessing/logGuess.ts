import type { GameType } from '../records/GameData';
import { TrackingEvent } from '../records/tracking';
import type { Word } from '../records/Word';
import type { AppAnalytics } from '../registry/contracts/AppAnalytics';

/** A guess that has ended, in a game or a group. */
export interface EndedGuess {
  readonly place: { readonly game_id: string } | { readonly group_id: string };
  readonly gameType: GameType;
  readonly streak: number;
  readonly maxStreak: number;
  readonly attempts: number;
  readonly word: Word;
}

type Log = Pick<AppAnalytics, 'logEvent'>;

export function logGuessComplete(analytics: Log, guess: EndedGuess): void {
  const { attempts, word } = guess;
  analytics.logEvent(TrackingEvent.guessComplete, {
    ...turnOf(guess),
    attempts,
    word: word.word,
    difficulty: word.difficulty,
    category: word.categoryName,
    word_pack: word.wordPack,
    reward: word.coinReward,
  });
}

export function logGuessGiveup(analytics: Log, guess: EndedGuess, reward: number): void {
  const { attempts, word } = guess;
  analytics.logEvent(TrackingEvent.guessGiveup, {
    ...turnOf(guess),
    word: word.word,
    difficulty: word.difficulty,
    reward,
    attempts,
    category: word.categoryName,
    word_pack: word.wordPack,
  });
}

const turnOf = ({ place, gameType, streak, maxStreak }: EndedGuess) => ({
  ...place,
  game_type: gameType,
  streak,
  max_streak: maxStreak,
});
