import { nowMillis } from '../../backend/clock';
import { GamesService } from '../../registry/contracts/GamesService';
import { PreferenceStore } from '../../registry/contracts/PreferenceStore';
import { service } from '../../registry/services';
import { showPopup } from '../../ui/overlays/showPopup';
import { ArchiveGamesPopup } from './ArchiveGamesPopup';
import type { HomeVisit, Show } from './HomePopup';

const lastOffer = '_lastAutoArchivePopupShownTs';
const pauseSeconds = 3 * 24 * 3600;
const minGames = 5;

/** Helps to tidy up when many opponents have been silent for long; every few days at most. */
export function archiveGames({ returning, archive }: HomeVisit): Show | undefined {
  if (!returning) return undefined;
  const preferences = service(PreferenceStore);
  const now = Math.trunc(nowMillis() / 1000);
  const pause = now - (preferences.prefGetInt(lastOffer) ?? 0);
  // Below 0 the clock has been set back.
  if (pause >= 0 && pause < pauseSeconds) return undefined;
  const games = service(GamesService).idleGames();
  if (games.length < minGames) return undefined;
  return () => {
    void preferences.prefSetInt(lastOffer, now);
    showPopup(<ArchiveGamesPopup games={games} onArchive={archive} />);
  };
}
