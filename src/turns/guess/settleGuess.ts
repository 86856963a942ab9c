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
import { delayMilliseconds } from '../../ui/delay';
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

/** The letters are being praised meanwhile: each step leaves a frame to them. */
const pause = 50;

/** What a guess earns and leaves behind, once it is stored. Giving up earns nothing. */
export async function settleGuess(
  game: GameModel,
  word: Word,
  record: GuessRecord,
): Promise<GuessReward | undefined> {
  const guessed = record.result?.guessed ?? false;
  setTimeout(() => tellGuess(game, word, record, guessed), 2 * pause);
  if (!guessed) return undefined;
  const coins = earnWordCoins(word, 'guess');
  await delayMilliseconds(pause);
  const progress = service(LevelProgressionService).addActionXp(actions[word.difficulty]);
  return { coins, ...(progress && { progress }) };
}

function tellGuess(game: GameModel, word: Word, record: GuessRecord, guessed: boolean): void {
  void service(WordService).rememberRecentItem(record.word);
  void service(ChatService).sendGameGuessedMessage(game.id, record.dkey, guessed);
  const { type = 'unknown', streak = 0, maxStreak = 0 } = game.game ?? {};
  const guess = { place: { game_id: game.id }, gameType: type, streak, maxStreak, attempts: 1, word };
  if (guessed) logGuessComplete(service(AppAnalytics), guess);
  else logGuessGiveup(service(AppAnalytics), guess, 0);
}
