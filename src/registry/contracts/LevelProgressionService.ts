import type { Observable } from 'rxjs';
import type { WriteBatch } from '../../backend/Documents';
import type { EventType } from '../../records/enumerations';
import type { EventBestScore, PlayerStats } from '../../records/PlayerStats';
import type { LevelPrize, RewardContents } from '../../records/RewardContents';
import type { WordDifficulty } from '../../records/Word';
import { serviceKey } from '../Registry';
import type { WriteAlongside } from './InventoryService';

export type GameAction = `${'draw' | 'guess'}${Capitalize<WordDifficulty>}`;

/** One level: the experience needed to complete it, and the reward for that. */
export interface LevelReward {
  readonly xp: number;
  readonly reward: LevelPrize;
}

/** What an action earns, for the screens that celebrate it. */
export interface ProgressResult {
  readonly leveledUp: boolean;
  readonly coins: number;
  readonly level: number;
  /** The level after a level-up; otherwise equal to `level`. */
  readonly nextLevel: number;
  /** Experience before the action. */
  readonly xp: number;
  readonly gained: number;
  /** Set only if the player completed a level. */
  readonly reward?: LevelPrize;
}

export interface LevelProgress {
  readonly level: number;
  readonly xp: number;
  /** Fill of the level's bar, 0 to 1. Always 1 after the last level. */
  readonly fraction: number;
}

/** The player's experience, levels, badges and titles. Every gain counts at once and is sent in the background. */
export interface LevelProgressionService {
  readonly currentXp: number;
  readonly stats: PlayerStats;
  /** All levels in order, from level 0. Empty if they couldn't be read. */
  readonly levels: readonly LevelReward[];
  /** Emits the current progress as soon as it is known, then every change. */
  readonly progress: Observable<LevelProgress>;
  readonly currentProgress: LevelProgress | undefined;
  /** Returns the experience needed to complete the level; 0 after the last level. */
  levelXpThreshold(level: number): number;
  /** Returns the fill of the bar, 0 to 1, for this experience in that level. */
  levelFraction(level: number, xp: number): number;
  levelRewardAt(level: number): LevelPrize;

  /** Adds the experience for a drawing or guess. If it completes a level, adds that and its reward, too. */
  addActionXp(action: GameAction): ProgressResult | undefined;
  /**
   * Adds the experience as part of another write, so that a repeated request counts once. When the write is stored,
   * pass the result to `completeLevel`.
   */
  addActionXpIn(batch: WriteBatch, action: GameAction): ProgressResult | undefined;
  /** Completes the level if this progress has filled it. */
  completeLevel(progress: ProgressResult): void;
  /**
   * Adds rewards to the inventory, and their experience in the same write: both or neither, exactly once. If that
   * fills a level, it is completed when the write is stored.
   */
  grantRewards(
    rewards: readonly RewardContents[],
    source: string,
    alongside: WriteAlongside,
  ): Promise<boolean>;
  /**
   * Completes the player's level. `newXp` is the experience that counts towards the next one. Returns false if the
   * backend refused it.
   */
  handleLevelUp(newXp: number): Promise<boolean>;

  bestScore(event: EventType): EventBestScore;
  /** Saves the score as part of another write, if it is at least as good as the best one. */
  saveEventScoreIn(batch: WriteBatch, event: EventType, score: number): void;
}
export const LevelProgressionService = serviceKey<LevelProgressionService>('LevelProgressionService');
