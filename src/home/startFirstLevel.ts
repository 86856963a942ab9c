import { LevelProgressionService } from '../registry/contracts/LevelProgressionService';
import { service } from '../registry/services';

const firstXp = 10;

/** Whoever comes home for the first time is at level 1 from then on, and a little on the way to the next. */
export function startFirstLevel(): void {
  const levels = service(LevelProgressionService);
  if (levels.currentProgress && levels.currentProgress.level < 1) void levels.handleLevelUp(firstXp);
}
