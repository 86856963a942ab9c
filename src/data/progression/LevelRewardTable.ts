import { asFields, readInteger } from '../../records/fields';
import { emptyReward, type LevelPrize, levelPrizeShape } from '../../records/RewardContents';
import type { GameAction, LevelReward } from '../../registry/contracts/LevelProgressionService';

export const actionXp: Readonly<Record<GameAction, number>> = {
  drawEasy: 5,
  drawMedium: 10,
  drawHard: 15,
  guessEasy: 5,
  guessMedium: 10,
  guessHard: 15,
};

/** What every level takes and brings. Past its end there is nothing more to reach. */
export class LevelRewardTable {
  constructor(readonly levels: readonly LevelReward[] = []) {}

  static fromJson(json: unknown): LevelRewardTable {
    if (!Array.isArray(json)) throw new TypeError('Levels must be a list');
    return new LevelRewardTable(
      json.map((entry) => {
        const fields = asFields(entry, 'level');
        return { xp: readInteger(fields, 'xp'), reward: levelPrizeShape.read(fields.reward) };
      }),
    );
  }

  threshold(level: number): number {
    return this.levels[level]?.xp ?? 0;
  }

  reward(level: number): LevelPrize {
    return this.levels[level]?.reward ?? emptyReward;
  }

  /** Without a threshold, after the last level, experience is only collected. */
  completes(level: number, xp: number): boolean {
    const threshold = this.threshold(level);
    return threshold > 0 && xp >= threshold;
  }

  fraction(level: number, xp: number): number {
    const threshold = this.threshold(level);
    return threshold > 0 ? Math.min(1, Math.max(0, xp / threshold)) : 1;
  }
}
