import { useEffect } from 'react';
import { filter, firstValueFrom } from 'rxjs';
import { delayMilliseconds } from '../ui/delay';
import { appNavigator } from '../ui/navigation/Navigator';
import { NavigatorView } from '../ui/navigation/NavigatorView';
import { OverlayHost } from '../ui/overlays/OverlayHost';
import { prepareTexts, type TextSizes } from '../ui/preparedTexts';
import { PageFallback } from './PageFallback';
import { buildRoute, preloadPages } from './routeTable';

appNavigator.setTable(buildRoute);

/** All pages, and above them popups, banners and toasts. */
export function RootView() {
  useEffect(() => {
    if (!appNavigator.top) void appNavigator.replaceAll('/loading', []);
    void prepareGame();
    return followBrowserBack();
  }, []);
  return (
    <OverlayHost>
      <NavigatorView navigator={appNavigator} fallback={<PageFallback />} />
    </OverlayHost>
  );
}

/** Weights and design sizes of what the first screens of a turn say. */
const texts: TextSizes = {
  400: [12],
  500: [16],
  600: [16],
  700: [13, 20],
  800: [20, 21, 22],
  900: [15, 17, 20, 27, 30],
};

/** Once home is there, the way through a game needs no line any more, and its screens come up at once. */
async function prepareGame(): Promise<void> {
  await firstValueFrom(appNavigator.stack.pipe(filter((stack) => stack[0]?.name === '/home')));
  await delayMilliseconds(1500);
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
  ]);
  await prepareTexts(texts);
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
