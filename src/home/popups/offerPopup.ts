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

/** What the player was drawing when the game was closed comes before everything else. */
const unsentDrawing: HomePopup = findUnsentDrawing;

/** All that may come up by itself at home: the first that is due does, the others wait for another visit. */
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

/** Whether the player is at home with nothing above it. */
const isFree = () =>
  isHome(appNavigator.top?.name) &&
  !currentOverlays().some(({ overlay, back }) => overlay.open && back !== 'pass');

/** Greets the player with one popup at most, unless they have begun something else by now. */
export async function offerPopup(visit: HomeVisit, isOver: () => boolean): Promise<void> {
  for (const popup of popups) {
    const show = await findOut(popup, visit);
    if (isOver()) return;
    if (!show) continue;
    if (typeof show === 'object') void showInSight(show, isOver);
    else {
      await whenStill();
      if (!isOver() && isFree()) show();
    }
    return;
  }
}

/** A player who has gone to another tab or page sees the hint when they are back. */
async function showInSight({ about, show }: Hint, isOver: () => boolean): Promise<void> {
  while (await waitUntilInSight(about, isOver)) {
    await whenStill();
    if (isOver() || !isInSight(about)) continue;
    show();
    return;
  }
}

/** What can't be found out isn't due. */
async function findOut(popup: HomePopup, visit: HomeVisit) {
  try {
    return await popup(visit);
  } catch (error) {
    console.error('A popup of home cannot be prepared', error);
    return undefined;
  }
}
