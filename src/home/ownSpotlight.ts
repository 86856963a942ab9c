import { drawingsMade } from '../records/PlayerRecord';
import { type SpotlightItem, unseenBy } from '../records/SpotlightEntry';
import { FtueProgressService, FtueStep } from '../registry/contracts/FtueProgressService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { SpotlightService } from '../registry/contracts/SpotlightService';
import { service } from '../registry/services';
import { delayMilliseconds } from '../state/waits';
import { elementRef } from '../ui/coach/elementRef';
import { isInSight } from '../ui/coach/inSight';
import { showCoachHint } from '../ui/coach/showCoachHint';
import { hideCoachOverlay } from '../ui/coachOverlay';
import { appNavigator } from '../ui/navigation/Navigator';

const pause = 1000;

/** Returns what is cached, without waiting for the backend. */
export function ownSpotlight(): readonly SpotlightItem[] {
  let known: readonly SpotlightItem[] = [];
  service(SpotlightService)
    .liveSpotlightEntriesOf(service(OwnPlayer).playerId)
    .subscribe({ next: (items) => (known = items), error: () => {} })
    .unsubscribe();
  return known;
}

/**
 * Opens the player's profile. If the player's own Spotlight has unseen drawings, shows those first; otherwise points
 * once at the way to add drawings.
 */
export async function passSpotlight(openProfile: () => void): Promise<void> {
  const { playerId, currentPlayer } = service(OwnPlayer);
  const items = ownSpotlight();
  const unseen = unseenBy(playerId, items);
  hideCoachOverlay();
  if (unseen > 0) {
    const closed = appNavigator.push('/spotLight', [playerId, unseen, 'unknown']);
    // Changes the tab once Spotlight has covered it, or is closed already.
    await Promise.race([closed, delayMilliseconds(pause)]);
    return openProfile();
  }
  openProfile();
  const steps = service(FtueProgressService);
  const { doneSteps } = steps;
  const drawings = drawingsMade(currentPlayer);
  if (doneSteps.includes(FtueStep.spotlightAddDrawingFtue)) return;
  if (!doneSteps.includes(FtueStep.spotlightHomeFtue) || drawings <= items.length) return;
  await delayMilliseconds(pause);
  const strip = elementRef('[data-spotlight-strip]');
  if (!isInSight(strip)) return;
  steps.markFtueStepDone(FtueStep.spotlightAddDrawingFtue);
  // Players who know their own Spotlight need no hint about a friend's.
  steps.markFtueStepDone(FtueStep.spotlightFriendFtue);
  showCoachHint('Tap here to add your drawings\nto Spotlight', strip);
}
