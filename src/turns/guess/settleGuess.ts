import type { GameModel } from '../../data/games/GameModel';
import { logGuessComplete, logGuessGiveup } from '../../guessing/logGuess';
import type { GuessRecord } from '../../records/GuessRecord';
import type { Word, WordDifficulty } from '../../records/Word';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { ChatService } from '../../registry/contracts/ChatService';
import {
  type GameAction,
  LevelProgressionService,
  type ProgressResult,
} from '../../registry/contracts/LevelProgressionService';
import { WordService } from '../../registry/contracts/WordService';
import { service } from '../../registry/services';
import { earnWordCoins, type WonCoins } from '../results/earnWordCoins';

const actions: Readonly<Record<WordDifficulty, GameAction>> = {
  easy: 'guessEasy',
  medium: 'guessMedium',
  hard: 'guessHard',
};

/** What a right guess brought. */
export interface GuessReward {
  readonly coins: WonCoins;
  readonly progress?: ProgressResult;
}

/** What a guess earns and leaves behind, once it is stored. Giving up earns nothing. */
export function settleGuess(game: GameModel, word: Word, record: GuessRecord): GuessReward | undefined {
  const guessed = record.result?.guessed ?? false;
  void service(WordService).rememberRecentItem(record.word);
  void service(ChatService).sendGameGuessedMessage(game.id, record.dkey, guessed);
  const { type = 'unknown', streak = 0, maxStreak = 0 } = game.game ?? {};
  const guess = { place: { game_id: game.id }, gameType: type, streak, maxStreak, attempts: 1, word };
  if (!guessed) {
    logGuessGiveup(service(AppAnalytics), guess, 0);
    return undefined;
  }
  logGuessComplete(service(AppAnalytics), guess);
  const coins = earnWordCoins(word, 'guess');
  const progress = service(LevelProgressionService).addActionXp(actions[word.difficulty]);
  return { coins, ...(progress && { progress }) };
}
