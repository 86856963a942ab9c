import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { LevelProgressionService, type ProgressResult } from '../registry/contracts/LevelProgressionService';
import { WordService } from '../registry/contracts/WordService';
import { service } from '../registry/services';
import { type EndedGuess, logGuessComplete } from './logGuess';

/**
 * Called when a right guess in a group has been stored. Remembers the word, logs the guess and applies the gained
 * experience.
 */
export function settleGroupGuess(guess: EndedGuess, progress: ProgressResult | undefined): void {
  void service(WordService).rememberRecentItem(guess.word.word);
  logGuessComplete(service(AppAnalytics), guess);
  if (progress) service(LevelProgressionService).completeLevel(progress);
}
