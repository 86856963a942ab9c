import { nowMillis } from '../../backend/clock';
import { GamesService } from '../../registry/contracts/GamesService';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { service } from '../../registry/services';
import { delayMilliseconds } from '../../state/waits';
import { showPopup } from '../../ui/overlays/showPopup';
import { ArchiveGamesPopup } from './ArchiveGamesPopup';
import { type HomeVisit, lookAround, type Show } from './HomePopup';

const lastOffer = '_lastAutoArchivePopupShownTs';
const pauseSeconds = 3 * 24 * 3600;
const minGames = 5;

/** Offers to archive games whose opponents have been inactive for long, at most every three days. */
export async function archiveGames({ returning, archive }: HomeVisit): Promise<Show | undefined> {
  if (!returning) return undefined;
  const preferences = service(PreferenceStore);
  const now = Math.trunc(nowMillis() / 1000);
  const pause = now - (preferences.prefGetInt(lastOffer) ?? 0);
  // A negative value means that the clock was set back.
  if (pause >= 0 && pause < pauseSeconds) return undefined;
  const games = service(GamesService).idleGames();
  if (games.length < minGames) return undefined;
  await delayMilliseconds(lookAround / 2);
  return () => {
    void preferences.prefSetInt(lastOffer, now);
    showPopup(<ArchiveGamesPopup games={games} onArchive={archive} />);
  };
}
