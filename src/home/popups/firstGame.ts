import { firstValueFrom } from 'rxjs';
import { followPendingInvitation, takePendingInvitation } from '../../account/pendingInvitation';
import { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import { service } from '../../registry/services';
import { newGameButton, showTutorialHomeHint } from '../../tutorial/TutorialHomeHint';
import type { Due } from './HomePopup';

const firstXp = 10;

/**
 * Players who come home for the first time are at level 1 from then on, and a little on the way to the next.
 * Waits until the level is known. Invited players meet their friend; others are shown how to start a game.
 */
export async function firstGame(): Promise<Due> {
  const levels = service(LevelProgressionService);
  const { level } = await firstValueFrom(levels.progress);
  const invitation = takePendingInvitation();
  if (level >= 1) return undefined;
  void levels.handleLevelUp(firstXp);
  if (!invitation) return { about: newGameButton, show: showTutorialHomeHint };
  void followPendingInvitation(invitation);
  return () => {};
}
