import { type Subscription, take } from 'rxjs';
import { followKeptInvitation, takeKeptInvitation } from '../account/keptInvitation';
import { LevelProgressionService } from '../registry/contracts/LevelProgressionService';
import { service } from '../registry/services';
import { showTutorialHomeHint } from '../tutorial/TutorialHomeHint';

const firstXp = 10;

/**
 * Whoever comes home for the first time is at level 1 from then on, and a little on the way to the next.
 * Waits until the level is known. Whoever was invited meets the friend; others are shown how to start a game.
 */
export function startFirstLevel(): Subscription {
  const levels = service(LevelProgressionService);
  return levels.progress.pipe(take(1)).subscribe(({ level }) => {
    const invitation = takeKeptInvitation();
    if (level >= 1) return;
    if (invitation) void followKeptInvitation(invitation);
    else showTutorialHomeHint();
    void levels.handleLevelUp(firstXp);
  });
}
