import { createRoot } from 'react-dom/client';
import '../ui/global.css';
import { requestPortrait, showLaunchFailure, uncoverPage } from '../device/screen';
import { Backend } from '../registry/contracts/Backend';
import { appScope } from '../registry/services';
import { delayMilliseconds } from '../state/waits';
import { limitFramedText } from '../ui/limitFramedText';
import type { RouteName } from '../ui/navigation/Navigator';
import { reloadLostPictures, retryFailedPictures } from '../ui/pictures/retryFailedPictures';
import { keepHeightWhileTyping } from '../ui/steadyHeight';
import { connectBackend } from './connectBackend';
import { reportCrashes } from './crashReports';
import { RootView } from './RootView';
import { registerAppServices } from './registerAppServices';
import { preloadPage } from './routeTable';

/** Starts the game, up to the first screen. */
export async function startUp(): Promise<void> {
  try {
    uncoverPage();
    requestPortrait();
    retryFailedPictures();
    keepHeightWhileTyping();
    limitFramedText();
    holdPictures();
    const backend = await connectBackend();
    // On a slow phone, all of it in one piece would halt the launch screen.
    await delayMilliseconds(0);
    appScope.register(Backend, backend);
    backend.presence.connected.subscribe((isUp) => {
      if (isUp) reloadLostPictures();
    });
    // Returning players go there, so the code is loaded along with their data.
    if (backend.accounts.currentUser.uid) for (const name of pagesAfterLoading()) void preloadPage(name);
    reportCrashes(backend.eventLog);
    await Promise.all([registerAppServices(backend), preloadPage('/loading')]);
    const root = document.getElementById('app') as HTMLElement;
    ignoreAnimationCycles(root);
    createRoot(root).render(<RootView />);
  } catch (error) {
    console.error('Start-up failed', error);
    showLaunchFailure();
  }
}

/** Home, and what an invitation opens on top of it. */
function pagesAfterLoading(): readonly RouteName[] {
  if (location.pathname !== '/invite') return ['/home'];
  if (location.search.includes('groupId')) return ['/home', '/groupHomeScreen'];
  return ['/home', '/createGame', '/wordSelection'];
}

/** Keeps a mouse from dragging pictures away, which would end a swipe. Firefox ignores the style that forbids it. */
function holdPictures(): void {
  document.addEventListener('dragstart', (event) => {
    if (event.target instanceof HTMLImageElement) event.preventDefault();
  });
}

/**
 * Keeps React from listening to `animationiteration`. It listens to every event on its root, and this one would wake
 * the page at each cycle of every endless animation, even invisible ones.
 */
function ignoreAnimationCycles(root: HTMLElement): void {
  const listen = root.addEventListener;
  root.addEventListener = (type: string, ...rest: [EventListenerOrEventListenerObject]) => {
    if (!/animationiteration/i.test(type)) listen.call(root, type, ...rest);
  };
}
