import type { Observable } from 'rxjs';
import type { WriteBatch } from '../../backend/Documents';
import type { EventType } from '../../records/enumerations';
import type { EventBestScore, PlayerStats } from '../../records/PlayerStats';
import type { LevelPrize, RewardContents } from '../../records/RewardContents';
import type { WordDifficulty } from '../../records/Word';
import { serviceKey } from '../Registry';
import type { WriteAlongside } from './InventoryService';

export type GameAction = `${'draw' | 'guess'}${Capitalize<WordDifficulty>}`;

/** One level: the experience that leads on to the next one, and what is granted on that step. */
export interface LevelReward {
  readonly xp: number;
  readonly reward: LevelPrize;
}

/** What an action brings, for the screens that celebrate it. */
export interface ProgressResult {
  readonly leveledUp: boolean;
  readonly coins: number;
  readonly level: number;
  /** The same as `level` without a level-up. */
  readonly nextLevel: number;
  /** Before the action. */
  readonly xp: number;
  readonly gained: number;
  /** Only with a level-up. */
  readonly reward?: LevelPrize;
}

export interface LevelProgress {
  readonly level: number;
  readonly xp: number;
  /** How full the level's bar is, 0 to 1; full for good after the last level. */
  readonly fraction: number;
}

/** The player's experience, levels, badges and titles. Every gain counts at once and is sent by itself. */
export interface LevelProgressionService {
  readonly currentXp: number;
  readonly stats: PlayerStats;
  /** All levels in order, from level 0; empty when they could not be read. */
  readonly levels: readonly LevelReward[];
  /** Latest first, from the moment it is known. */
  readonly progress: Observable<LevelProgress>;
  readonly currentProgress: LevelProgress | undefined;
  /** 0 after the last level. */
  levelXpThreshold(level: number): number;
  /** How full the bar is with this experience in that level. */
  levelFraction(level: number, xp: number): number;
  levelRewardAt(level: number): LevelPrize;

  /** What `addActionXp` would bring; nothing for players without a level. */
  previewActionXp(action: GameAction): ProgressResult | undefined;
  /** Grants the experience of a drawing or guess, with the level and its reward when it completes one. */
  addActionXp(action: GameAction): ProgressResult | undefined;
  /**
   * Grants the experience within another write, which may have to be repeated: both count once. When that is stored,
   * hand the result to `completeLevel`.
   */
  addActionXpIn(batch: WriteBatch, action: GameAction): ProgressResult | undefined;
  /** Completes the level that this progress has filled, if it has. */
  completeLevel(progress: ProgressResult): void;
  /**
   * Gives rewards as the inventory does, and their experience within the same write: both come, once, or neither. The
   * level that this fills is completed when it is stored.
   */
  grantRewards(
    rewards: readonly RewardContents[],
    source: string,
    alongside: WriteAlongside,
  ): Promise<boolean>;
  /** Completes the player's level; `newXp` is what counts towards the next one. False when it was refused. */
  handleLevelUp(newXp: number): Promise<boolean>;

  bestScore(event: EventType): EventBestScore;
  /** Keeps the score when it is at least as good as the best one. */
  saveEventScore(event: EventType, score: number): void;
}
export const LevelProgressionService = serviceKey<LevelProgressionService>('LevelProgressionService');
