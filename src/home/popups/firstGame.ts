import { firstValueFrom } from 'rxjs';
import { followPendingInvitation } from '../../account/followPendingInvitation';
import { takePendingInvitation } from '../../account/pendingInvitation';
import { LevelProgressionService } from '../../registry/contracts/LevelProgressionService';
import { OwnPlayer } from '../../registry/contracts/OwnPlayer';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { service } from '../../registry/services';
import { newGameButton, showTutorialHomeHint } from '../../tutorial/TutorialHomeHint';
import type { Due } from './HomePopup';

const firstXp = 10;
/** Holds the id of the player who still has to see how to start a game. */
const hintKey = 'new_game_hint';

/**
 * On their first visit players reach level 1 and get a little experience. Waits until the level is loaded. Opens the
 * invitation if there is one; then `newGameHint` shows how to start a game on a later visit.
 */
export async function firstGame(): Promise<Due> {
  const levels = service(LevelProgressionService);
  const { level } = await firstValueFrom(levels.progress);
  const invitation = takePendingInvitation();
  if (level >= 1) return undefined;
  void levels.handleLevelUp(firstXp);
  void service(PreferenceStore).setStringPreference(hintKey, service(OwnPlayer).playerId);
  if (!invitation) return undefined;
  void followPendingInvitation(invitation);
  return () => {};
}

/** Due until the player has seen it, since players may leave home before the button is visible. */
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
