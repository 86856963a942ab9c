import { actionOf } from '../data/progression/actionOf';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { LevelProgressionService, type ProgressResult } from '../registry/contracts/LevelProgressionService';
import { WordService } from '../registry/contracts/WordService';
import { service } from '../registry/services';
import { type EndedGuess, logGuessComplete } from './logGuess';

/** What a right guess in a group leaves behind, once it is stored. Returns the experience it brought. */
export function settleGroupGuess(guess: EndedGuess): ProgressResult | undefined {
  const { word } = guess;
  void service(WordService).rememberRecentItem(word.word);
  logGuessComplete(service(AppAnalytics), guess);
  return service(LevelProgressionService).addActionXp(actionOf('guess', word));
}
