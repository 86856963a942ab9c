import { LevelProgressionService } from '../registry/contracts/LevelProgressionService';
import { service } from '../registry/services';
import { showTutorialHomeHint } from '../tutorial/TutorialHomeHint';

const firstXp = 10;

/** Whoever comes home for the first time is at level 1 from then on, and a little on the way to the next. */
export function startFirstLevel(): void {
  const levels = service(LevelProgressionService);
  if (!levels.currentProgress || levels.currentProgress.level >= 1) return;
  showTutorialHomeHint();
  void levels.handleLevelUp(firstXp);
}
