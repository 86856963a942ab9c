import { isHome } from '../../services/home/homeNavigation';
import { findUnsentDrawing } from '../../services/turns/unsentDrawing';
import { whenStill } from '../../state/waits';
import { isInSight, waitUntilInSight } from '../../ui/coach/inSight';
import { appNavigator } from '../../ui/navigation/Navigator';
import { currentOverlays } from '../../ui/overlays/overlays';
import { addProfile } from './addProfile';
import { archiveGames } from './archiveGames';
import { firstGame, newGameHint } from './firstGame';
import { groupInvitation } from './groupInvitation';
import { groupUnlock } from './groupUnlock';
import type { Hint, HomePopup, HomeVisit } from './HomePopup';
import { notifications } from './notifications';
import { rating } from './rating';
import { spotlight } from './spotlight';
import { unlockedEvent } from './unlockedEvent';

/** Offers to continue an unsent drawing, before all other popups. */
const unsentDrawing: HomePopup = findUnsentDrawing;

/**
 * Popups that home opens by itself, most important first. Only the first one that is due shows; the others wait for
 * another visit.
 */
const popups: readonly HomePopup[] = [
  unsentDrawing,
  firstGame,
  addProfile,
  newGameHint,
  groupInvitation,
  groupUnlock,
  unlockedEvent,
  archiveGames,
  spotlight,
  rating,
  notifications,
];

/** True if home is visible and nothing covers it. */
const isFree = () =>
  isHome(appNavigator.top?.name) &&
  !currentOverlays().some(({ overlay, back }) => overlay.open && back !== 'pass');

/** Shows at most one popup, unless the player has already left home. */
export async function offerPopup(visit: HomeVisit, isOver: () => boolean): Promise<void> {
  for (const popup of popups) {
    const show = await checkPopup(popup, visit);
    if (isOver()) return;
    if (!show) continue;
    if (typeof show === 'object') void showWhenVisible(show, isOver);
    else {
      await whenStill();
      if (!isOver() && isFree()) show();
    }
    return;
  }
}

/** Waits until the element is visible, for example when the player returns from another tab. */
async function showWhenVisible({ about, show }: Hint, isOver: () => boolean): Promise<void> {
  while (await waitUntilInSight(about, isOver)) {
    await whenStill();
    if (isOver() || !isInSight(about)) continue;
    show();
    return;
  }
}

/** A popup whose check fails counts as not due. */
async function checkPopup(popup: HomePopup, visit: HomeVisit) {
  try {
    return await popup(visit);
  } catch (error) {
    console.error('A popup of home cannot be prepared', error);
    return undefined;
  }
}
