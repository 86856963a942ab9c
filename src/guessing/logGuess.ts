import type { GameType } from '../records/GameData';
import { TrackingEvent } from '../records/tracking';
import type { Word } from '../records/Word';
import type { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { wordProperties } from '../services/analytics/wordProperties';

/** A finished guess in a game or a group. */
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
  analytics.logEvent(TrackingEvent.guessComplete, propertiesOf(guess));
}

export function logGuessGiveup(analytics: Log, guess: EndedGuess, reward: number): void {
  analytics.logEvent(TrackingEvent.guessGiveup, { ...propertiesOf(guess), reward });
}

const propertiesOf = ({ place, gameType, streak, maxStreak, attempts, word }: EndedGuess) => ({
  ...place,
  game_type: gameType,
  streak,
  max_streak: maxStreak,
  attempts,
  ...wordProperties(word),
});
