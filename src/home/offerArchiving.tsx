import { GamesService } from '../registry/contracts/GamesService';
import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { service } from '../registry/services';
import { appNavigator } from '../ui/navigation/Navigator';
import { showPopup } from '../ui/overlays/showPopup';
import { ArchiveGamesPopup } from './ArchiveGamesPopup';
import type { HomeBloc } from './HomeBloc';

const lastOffer = '_lastAutoArchivePopupShownTs';
const pauseSeconds = 3 * 24 * 3600;
const fewestGames = 5;

/** Helps to tidy up when many opponents have been silent for long; every few days at most. */
export function offerArchiving(bloc: HomeBloc): void {
  const preferences = service(PreferenceStore);
  const now = Math.trunc(Date.now() / 1000);
  if (now - (preferences.prefGetInt(lastOffer) ?? 0) < pauseSeconds) return;
  const games = service(GamesService).idleGames();
  if (games.length < fewestGames || !appNavigator.isOnTop('/home')) return;
  void preferences.prefSetInt(lastOffer, now);
  showPopup(
    <ArchiveGamesPopup
      games={games}
      onArchive={(chosen) => bloc.add({ type: 'ArchiveGamesEvent', games: chosen })}
    />,
  );
}
