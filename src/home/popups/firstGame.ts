import { firstValueFrom } from 'rxjs';
import { followPendingInvitation, takePendingInvitation } from '../../account/pendingInvitation';
import { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { service } from '../../registry/services';
import { newGameButton, showTutorialHomeHint } from '../../tutorial/TutorialHomeHint';
import type { Due } from './HomePopup';

const firstXp = 10;
/** Holds the id of the player who has to be shown how to start a game. */
const hintKey = 'new_game_hint';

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
  if (!invitation) {
    void service(PreferenceStore).setStringPreference(hintKey, service(OwnPlayer).playerId);
    return undefined;
  }
  void followPendingInvitation(invitation);
  return () => {};
}

/** Due until it was seen: players may leave home for a game before the button is in sight. */
export function newGameHint(): Due {
  const preferences = service(PreferenceStore);
  if (preferences.readPreferenceString(hintKey) !== service(OwnPlayer).playerId) return undefined;
  return {
    about: newGameButton,
    show: () => {
      void preferences.removePreference(hintKey);
      showTutorialHomeHint();
    },
  };
}
