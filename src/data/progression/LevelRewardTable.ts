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

/** The experience that each level needs and its reward. */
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

  /** Always false after the last level, which has no threshold. */
  completes(level: number, xp: number): boolean {
    const threshold = this.threshold(level);
    return threshold > 0 && xp >= threshold;
  }

  fraction(level: number, xp: number): number {
    const threshold = this.threshold(level);
    return threshold > 0 ? Math.min(1, Math.max(0, xp / threshold)) : 1;
  }
}
