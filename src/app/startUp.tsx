import { createRoot } from 'react-dom/client';
import '../ui/global.css';
import { requestPortrait, showLaunchFailure } from '../device/screen';
import { Backend } from '../registry/contracts/Backend';
import { appScope } from '../registry/services';
import { retryFailedPictures } from '../ui/pictures/retryFailedPictures';
import { keepHeightWhileTyping } from '../ui/steadyHeight';
import { connectBackend } from './connectBackend';
import { reportCrashes } from './crashReports';
import { RootView } from './RootView';
import { registerAppServices } from './registerAppServices';
import { preloadPage } from './routeTable';

/** From the opened address to the first screen, in order. */
export async function startUp(): Promise<void> {
  try {
    requestPortrait();
    retryFailedPictures();
    keepHeightWhileTyping();
    const backend = await connectBackend();
    appScope.register(Backend, backend);
    // Players who come back go home: it arrives together with what is known of them.
    if (backend.accounts.currentUser.uid) void preloadPage('/home');
    reportCrashes(backend.eventLog);
    await Promise.all([registerAppServices(backend), preloadPage('/loading')]);
    const root = document.getElementById('app') as HTMLElement;
    letAnimationsTurn(root);
    createRoot(root).render(<RootView />);
  } catch (error) {
    console.error('Start-up failed', error);
    showLaunchFailure();
  }
}

/**
 * React listens on its root for every event there is. A listener for this one wakes the page at each turn of every
 * endless animation, seen or not.
 */
function letAnimationsTurn(root: HTMLElement): void {
  const listen = root.addEventListener;
  root.addEventListener = (type: string, ...rest: [EventListenerOrEventListenerObject]) => {
    if (!/animationiteration/i.test(type)) listen.call(root, type, ...rest);
  };
}
