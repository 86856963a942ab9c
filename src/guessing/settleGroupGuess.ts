import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { LevelProgressionService, type ProgressResult } from '../registry/contracts/LevelProgressionService';
import { WordService } from '../registry/contracts/WordService';
import { service } from '../registry/services';
import { type EndedGuess, logGuessComplete } from './logGuess';

/** What a right guess in a group leaves behind, once it is stored. `progress` came with it. */
export function settleGroupGuess(guess: EndedGuess, progress: ProgressResult | undefined): void {
  void service(WordService).rememberRecentItem(guess.word.word);
  logGuessComplete(service(AppAnalytics), guess);
  if (progress) service(LevelProgressionService).completeLevel(progress);
}
