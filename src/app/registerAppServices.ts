import { distinctUntilChanged, filter, Subject, switchMap } from 'rxjs';
import { AppLoading } from '../account/AppLoading';
import { AuthRepository } from '../account/AuthRepository';
import { AuthSession } from '../account/AuthSession';
import { followLink } from '../account/followLink';
import { openOutcome } from '../account/openOutcome';
import { takePendingInvitation } from '../account/pendingInvitation';
import type { Backend } from '../backend/Backend';
import { watchBackground } from '../device/Lifecycle';
import { loadPreferenceStore } from '../device/Preferences';
import { watchLinks } from '../device/watchLinks';
import { InAppNotifications } from '../notifications/InAppNotifications';
import { AccountService } from '../registry/contracts/AccountService';
import { AdService } from '../registry/contracts/AdService';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { type AppEvent, AppEventBus } from '../registry/contracts/AppEventBus';
import { AppLoadingService } from '../registry/contracts/AppLoadingService';
import { AudioService } from '../registry/contracts/AudioService';
import { AuthSessionService } from '../registry/contracts/AuthSessionService';
import { ConnectivityWatcher } from '../registry/contracts/ConnectivityWatcher';
import { FtueProgressService } from '../registry/contracts/FtueProgressService';
import { InAppNotificationService } from '../registry/contracts/InAppNotificationService';
import { OwnPlayer } from '../registry/contracts/OwnPlayer';
import { PlayerCreation } from '../registry/contracts/PlayerCreation';
import { Players } from '../registry/contracts/Players';
import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { RemoteConfigService } from '../registry/contracts/RemoteConfigService';
import { UserServicesReady } from '../registry/contracts/UserServicesReady';
import { appScope, closePlayerScope, hasService, service } from '../registry/services';
import { createAds } from '../services/ads/createAds';
import { GameAnalytics } from '../services/analytics/GameAnalytics';
import { createAudio } from '../services/audio/createAudio';
import { InternetWatcher } from '../services/connectivity/InternetWatcher';
import { isForceUpdateRequired } from '../services/update/isForceUpdateRequired';
import { tryUntilDone } from '../state/tryUntilDone';
import { inTime } from '../state/waits';
import { pendingMoveKeys } from '../turns/pendingMoveKeys';
import { hasPractised } from '../tutorial/hasPractised';
import { loadPart } from '../ui/loading/reloadGame';
import { appNavigator } from '../ui/navigation/Navigator';
import { analyticsDestinations } from './analyticsDestinations';
import { FtueProgress } from './FtueProgress';
import { RemoteConfig } from './RemoteConfig';
import { UserServicesSignal } from './UserServicesSignal';

const finishTimeout = 5000;

/**
 * Registers the services that are needed before a player has signed in. Each may use the ones registered before it.
 */
export async function registerAppServices(backend: Backend): Promise<void> {
  const ready = new UserServicesSignal();
  appScope.register(UserServicesReady, ready);
  const destinations = await analyticsDestinations(backend.eventLog);
  const analytics = appScope.register(AppAnalytics, new GameAnalytics(destinations));
  watchBackground((state) =>
    state === 'paused' ? destinations.attribution.onPause() : destinations.attribution.onResume(),
  );
  const preferences = appScope.register(PreferenceStore, await loadPreferenceStore());
  watchLinks((link) => void followLink(link));
  appScope.register(ConnectivityWatcher, new InternetWatcher(backend.presence.connected));
  appScope.register(FtueProgressService, new FtueProgress(preferences));
  appScope.register(RemoteConfigService, new RemoteConfig(backend.config, backend.presence.connected));
  appScope.register(AdService, await createAds());
  appScope.register(AppEventBus, new Subject<AppEvent>());
  appScope.register(AudioService, createAudio(preferences));
  appScope.register(
    InAppNotificationService,
    new InAppNotifications(async (...banner) =>
      (await import('../notifications/openBanner')).openBanner(...banner),
    ),
  );
  followPlayers(backend, ready, analytics);
}

/** Gives each player who signs in their own services, and closes those of the previous player. */
function followPlayers(backend: Backend, ready: UserServicesSignal, analytics: AppAnalytics): void {
  const session = appScope.register(
    AuthSessionService,
    new AuthSession(new AuthRepository(backend.accounts), backend.presence, analytics),
  );
  session.users
    .pipe(
      distinctUntilChanged((one, other) => one.uid === other.uid),
      switchMap(async ({ uid }) => {
        if (uid) {
          const { registerUserServices } = await fetchPlayerCode();
          // While the code was loading, the player may have signed out or another one signed in.
          if (session.currentUser.uid !== uid) return '';
          registerUserServices(uid, backend);
          // Sends pending moves first, so that home shows the games as the player left them. Limited, since a bad
          // connection must not lock the player out.
          await inTime(finishTimeout, finishInterruptedMoves());
        } else closePlayerScope();
        return uid;
      }),
    )
    .subscribe((uid) => ready.set(uid));
  backend.presence.connected.pipe(filter(Boolean)).subscribe(() => void finishInterruptedMoves());
  appScope.register(
    AppLoadingService,
    new AppLoading({
      session,
      ready,
      ownPlayer: () => service(OwnPlayer),
      players: () => service(Players),
      creation: () => service(PlayerCreation),
      analytics,
      messages: backend.messages,
      isForceUpdateRequired,
      takeInvitation: takePendingInvitation,
      hasPractised,
      isAccountPageOpen: () => service(AccountService).isPageOpen,
      openOutcome,
      showLoadingScreen: () => {
        // One that is open already shows the new start by itself. A second one would open home twice.
        if (appNavigator.isOnTop('/loading')) return;
        requestAnimationFrame(() => void appNavigator.replaceAll('/loading', []));
      },
    }),
  );
}

/** Loads the services of signed-in players separately, so that new players see their first screen sooner. */
export async function fetchPlayerCode(): Promise<typeof import('./registerUserServices')> {
  const code = await tryUntilDone(
    () => loadPart(() => import('./registerUserServices')),
    () => true,
  );
  return code!;
}

/** Finishes moves that were interrupted because the game was closed or the connection was bad. */
async function finishInterruptedMoves(): Promise<void> {
  if (!hasService(OwnPlayer) || pendingMoveKeys(service(OwnPlayer).playerId).length === 0) return;
  try {
    const { finishPendingMoves } = await import('../turns/finishPendingMoves');
    await finishPendingMoves();
  } catch (error) {
    console.error('Moves of the last run cannot be finished yet', error);
  }
}
