import type { GameModel } from '../../data/games/GameModel';
import { actionOf } from '../../data/progression/actionOf';
import { logGuessComplete, logGuessGiveup } from '../../guessing/logGuess';
import type { GuessRecord } from '../../records/GuessRecord';
import type { Word } from '../../records/Word';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { ChatService } from '../../registry/contracts/ChatService';
import {
  LevelProgressionService,
  type ProgressResult,
} from '../../registry/contracts/LevelProgressionService';
import { WordService } from '../../registry/contracts/WordService';
import { service } from '../../registry/services';
import { nextPaint, whenStill } from '../../state/waits';
import type { WonCoins } from '../../ui/celebration/useCoinPrize';
import { earnWordCoins } from '../results/earnWordCoins';

/** The rewards of a right guess. */
export interface GuessReward {
  readonly coins: WonCoins;
  readonly progress?: ProgressResult;
}

/**
 * Milliseconds. Logs the guess after this time even if an animation is still running, since the game may be closed
 * soon.
 */
const animationTimeout = 500;

/**
 * Called when a guess has been stored. Tells the chat, logs the guess and returns the rewards, or undefined after
 * giving up.
 */
export async function settleGuess(
  game: GameModel,
  word: Word,
  record: GuessRecord,
): Promise<GuessReward | undefined> {
  const guessed = record.result?.guessed ?? false;
  void reportGuess(game, word, record, guessed);
  if (!guessed) return undefined;
  const coins = earnWordCoins(word, 'guess');
  // The letters are being celebrated, so each step gets a frame of its own.
  await nextPaint();
  const progress = service(LevelProgressionService).addActionXp(actionOf('guess', word));
  return { coins, ...(progress && { progress }) };
}

async function reportGuess(
  game: GameModel,
  word: Word,
  record: GuessRecord,
  guessed: boolean,
): Promise<void> {
  const [words, chat, analytics] = [service(WordService), service(ChatService), service(AppAnalytics)];
  // Runs in a later frame than coins and experience, but soon, so that the opponent is told even if the game is
  // closed now.
  await nextPaint();
  await nextPaint();
  void chat.sendGameGuessedMessage(game.id, record.dkey, guessed);
  void words.rememberRecentItem(record.word);
  await whenStill(animationTimeout);
  const { type = 'unknown', streak = 0, maxStreak = 0 } = game.game ?? {};
  const guess = { place: { game_id: game.id }, gameType: type, streak, maxStreak, attempts: 1, word };
  if (guessed) logGuessComplete(analytics, guess);
  else logGuessGiveup(analytics, guess, 0);
}
