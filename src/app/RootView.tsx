import { Capacitor } from '@capacitor/core';
import { useEffect } from 'react';
import { skip } from 'rxjs';
import { isLeavingGame, leaveGame } from '../device/leaveGame';
import { releaseLaunchSplash } from '../device/screen';
import { AppLoadingService } from '../registry/contracts/AppLoadingService';
import { service } from '../registry/services';
import { isHome } from '../services/home/homeNavigation';
import { listen } from '../state/listen';
import { hideCoachOverlay } from '../ui/coachOverlay';
import { appNavigator } from '../ui/navigation/Navigator';
import { NavigatorView } from '../ui/navigation/NavigatorView';
import { OverlayHost } from '../ui/overlays/OverlayHost';
import { PageFallback } from './PageFallback';
import { prepareFirstPages, prepareGame } from './prepareGame';
import { buildRoute, preloadPage } from './routeTable';

appNavigator.setTable(buildRoute);
appNavigator.preload = preloadPage;
appNavigator.onExit = () => {
  // Home asks first, but may still be opening.
  if (!isHome(appNavigator.top?.name)) leaveGame();
};

export function RootView() {
  useEffect(() => {
    if (!appNavigator.top) void appNavigator.replaceAll('/loading', []);
    void prepareFirstPages(service(AppLoadingService));
    void prepareGame();
    const pageChanges = appNavigator.stack.pipe(skip(1)).subscribe(hideCoachOverlay);
    const stopFollowing = followBrowserBack();
    return () => {
      pageChanges.unsubscribe();
      stopFollowing();
    };
  }, []);
  return (
    <OverlayHost>
      <NavigatorView
        navigator={appNavigator}
        fallback={<PageFallback />}
        onPageFailed={releaseLaunchSplash}
      />
    </OverlayHost>
  );
}

/**
 * Keeps one extra history entry, so that the browser's Back button reaches the game's navigator and doesn't leave the
 * page. Browsers skip entries that a page adds by itself, so it is added with a tap, and each Back returns to it.
 */
function followBrowserBack(): () => void {
  const arm = () => {
    if (!history.state?.game) history.pushState({ game: true }, '');
  };
  // A finger that draws makes no click. After the game was left, only a tap returns to it.
  const armByTouch = () => {
    if (navigator.userActivation?.isActive && !isLeavingGame()) arm();
  };
  // Apps ask the game only if there is an entry to go back to.
  if (Capacitor.isNativePlatform()) arm();
  const onPop = ({ state }: PopStateEvent) => {
    if (!state?.game) return isLeavingGame() || history.forward();
    // A sign-in page lies over everything that the navigator knows.
    const signIn = document.querySelector<HTMLDialogElement>('dialog[open]');
    if (signIn) signIn.close();
    else appNavigator.back();
  };
  return listen(window, { click: arm, touchend: armByTouch, popstate: onPop }, { capture: true });
}
