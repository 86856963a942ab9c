import { Subject } from 'rxjs';
import type { Backend } from '../backend/Backend';
import { loadPreferenceStore } from '../device/Preferences';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { type AppEvent, AppEventBus } from '../registry/contracts/AppEventBus';
import { AudioService } from '../registry/contracts/AudioService';
import { ConnectivityWatcher } from '../registry/contracts/ConnectivityWatcher';
import { FtueProgressService } from '../registry/contracts/FtueProgressService';
import { PreferenceStore } from '../registry/contracts/PreferenceStore';
import { RemoteConfigService } from '../registry/contracts/RemoteConfigService';
import { UserServicesReady } from '../registry/contracts/UserServicesReady';
import { appScope } from '../registry/services';
import { eventLogDestinations } from '../services/analytics/destinations';
import { GameAnalytics } from '../services/analytics/GameAnalytics';
import { createAudio } from '../services/audio/createAudio';
import { InternetWatcher } from '../services/connectivity/InternetWatcher';
import { FtueProgress } from './FtueProgress';
import { RemoteConfig } from './RemoteConfig';
import { UserServicesSignal } from './UserServicesSignal';

/** What the game needs before anybody has signed in. Each service may look up those before it. */
export async function registerAppServices(backend: Backend): Promise<void> {
  const ready = new UserServicesSignal();
  appScope.register(UserServicesReady, ready);
  appScope.register(AppAnalytics, new GameAnalytics(eventLogDestinations(backend.eventLog)));
  const preferences = appScope.register(PreferenceStore, await loadPreferenceStore());
  appScope.register(ConnectivityWatcher, new InternetWatcher());
  appScope.register(FtueProgressService, new FtueProgress(preferences));
  appScope.register(RemoteConfigService, new RemoteConfig(backend.config));
  appScope.register(AppEventBus, new Subject<AppEvent>());
  appScope.register(AudioService, createAudio(preferences));
}
