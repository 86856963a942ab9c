import { firstValueFrom } from 'rxjs';
import { followPendingInvitation, takePendingInvitation } from '../../account/pendingInvitation';
import { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import { service } from '../../registry/services';
import { showTutorialHomeHint } from '../../tutorial/TutorialHomeHint';
import type { Show } from './HomePopup';

const firstXp = 10;

/**
 * Whoever comes home for the first time is at level 1 from then on, and a little on the way to the next.
 * Waits until the level is known. Whoever was invited meets the friend; others are shown how to start a game.
 */
export async function firstGame(): Promise<Show | undefined> {
  const levels = service(LevelProgressionService);
  const { level } = await firstValueFrom(levels.progress);
  const invitation = takePendingInvitation();
  if (level >= 1) return undefined;
  void levels.handleLevelUp(firstXp);
  if (!invitation) return showTutorialHomeHint;
  void followPendingInvitation(invitation);
  return () => {};
}
