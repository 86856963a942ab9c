import type { GameModel } from '../../data/games/GameModel';
import type { TurnOutcome } from '../../data/games/TurnOutcome';
import { actionOf } from '../../data/progression/actionOf';
import { logGuessComplete, logGuessGiveup } from '../../guessing/logGuess';
import type { GuessRecord } from '../../records/GuessRecord';
import type { Word } from '../../records/Word';
import { AppAnalytics } from '../../registry/contracts/AppAnalytics';
import { ChatService } from '../../registry/contracts/ChatService';
import { GamesService } from '../../registry/contracts/GamesService';
import { InventoryService } from '../../registry/contracts/InventoryService';
import {
  LevelProgressionService,
  type ProgressResult,
} from '../../registry/contracts/LevelProgressionService';
import { WordService } from '../../registry/contracts/WordService';
import { service } from '../../registry/services';
import { whenStill } from '../../state/waits';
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

/** A guess in a game of two that has ended, by the right word or by giving up. */
export class FinishedGuess {
  /** Set when the request is sent, since its response may get lost. */
  private reward: GuessReward | undefined;

  constructor(
    private readonly game: GameModel,
    private readonly word: Word,
    private readonly record: GuessRecord,
  ) {}

  /** Stores the guess together with its rewards. May be repeated after 'failed'. */
  store(): Promise<TurnOutcome> {
    const { game, word, record } = this;
    const sent = service(GamesService).saveGuessTurn(game, record, (batch) => {
      if (!record.result?.guessed) return;
      const coins = earnWordCoins(batch, word);
      const progress = service(LevelProgressionService).addActionXpIn(batch, actionOf('guess', word));
      this.reward = { coins, ...(progress && { progress }) };
    });
    return game.noteMove(sent);
  }

  /** Called when the guess has been stored. Returns its rewards, or undefined after giving up. */
  settle(): GuessReward | undefined {
    const { game, record, reward } = this;
    // First, since the game may be closed at any time now.
    void service(ChatService).sendGameGuessedMessage(game.id, record.dkey, record.result?.guessed ?? false);
    void service(WordService).rememberRecentItem(record.word);
    if (reward?.progress) service(LevelProgressionService).completeLevel(reward.progress);
    const [analytics, inventory] = [service(AppAnalytics), service(InventoryService)];
    void whenStill(animationTimeout).then(() => this.log(analytics, inventory));
    return reward;
  }

  private log(analytics: AppAnalytics, inventory: InventoryService): void {
    const { game, word, record, reward } = this;
    const { type = 'unknown', streak = 0, maxStreak = 0 } = game.game ?? {};
    const guess = { place: { game_id: game.id }, gameType: type, streak, maxStreak, attempts: 1, word };
    if (record.result?.guessed) logGuessComplete(analytics, guess);
    else logGuessGiveup(analytics, guess, 0);
    if (reward) inventory.logCoinTransaction('earn', 'guess', reward.coins.won);
  }
}
