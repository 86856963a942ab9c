import { useEffect } from 'react';
import { filter, firstValueFrom } from 'rxjs';
import { appNavigator } from '../ui/navigation/Navigator';
import { NavigatorView } from '../ui/navigation/NavigatorView';
import { OverlayHost } from '../ui/overlays/OverlayHost';
import { PageFallback } from './PageFallback';
import { buildRoute, preloadPages } from './routeTable';

appNavigator.setTable(buildRoute);

/** All pages, and above them popups, banners and toasts. */
export function RootView() {
  useEffect(() => {
    if (!appNavigator.top) void appNavigator.replaceAll('/loading', []);
    fetchGamePages();
    return followBrowserBack();
  }, []);
  return (
    <OverlayHost>
      <NavigatorView navigator={appNavigator} fallback={<PageFallback />} />
    </OverlayHost>
  );
}

/** Once home is there, the way through a game needs no line any more. */
function fetchGamePages(): void {
  void firstValueFrom(appNavigator.stack.pipe(filter((stack) => stack[0]?.name === '/home'))).then(() =>
    setTimeout(
      () =>
        preloadPages([
          '/loadGame',
          '/createGame',
          '/waitPage',
          '/guess',
          '/playback',
          '/wordSelection',
          '/draw',
          '/randomMatch',
          '/shop',
        ]),
      1500,
    ),
  );
}

/** The browser's back action is the game's: one history entry always lies ahead to be gone back from. */
function followBrowserBack(): () => void {
  const arm = () => history.pushState({ game: true }, '');
  if (!history.state?.game) arm();
  const onPop = () => {
    arm();
    appNavigator.back();
  };
  window.addEventListener('popstate', onPop);
  return () => window.removeEventListener('popstate', onPop);
}
