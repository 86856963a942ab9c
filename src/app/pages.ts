import { EditProfileStep, TrackingEvent } from '../records/tracking';
import { AppAnalytics } from '../registry/contracts/AppAnalytics';
import { AudioService } from '../registry/contracts/AudioService';
import { service } from '../registry/services';
import type { RouteTable } from '../ui/navigation/Navigator';

/** Every route with its page. */
export const pages: Partial<RouteTable> = {
  '/home': { load: () => import('../home/HomePage'), transition: 'fade', onOpen: logHomeScreen },
  homeAfterFtueSkip: { load: () => import('../home/HomeAfterSkipPage'), onOpen: logHomeScreen },
  '/searchPlayer': { load: () => import('../games/SearchPage') },
  '/createGame': { load: () => import('../games/CreateGamePage'), onOpen: playBattleSound },
  '/loadGame': { load: () => import('../games/LoadGamePage'), onOpen: playBattleSound },
  '/randomMatch': { load: () => import('../games/RandomMatchPage'), onOpen: playBattleSound },
  '/waitPage': { load: () => import('../games/WaitPage') },
  '/createPlayer': { load: () => import('../account/CreatePlayerPage'), onOpen: logEditProfileStart },
  '/settings': { load: () => import('../profile/SettingsPage') },
  '/wordSelection': { load: () => import('../turns/words/WordSelectionPage') },
  '/draw': { load: () => import('../turns/draw/DrawPage') },
  '/loading': { load: () => import('../account/LoadingScreen'), transition: 'none' },
};

function logEditProfileStart(): void {
  service(AppAnalytics).logEvent(TrackingEvent.editProfile, { step: EditProfileStep.start }, true);
}

function logHomeScreen(): void {
  service(AppAnalytics).logEvent(TrackingEvent.homeScreen);
}

function playBattleSound(): void {
  service(AudioService).playSoundAfter(100, 'audio/battle_screen.mp3');
}
