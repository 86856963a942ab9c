import { createRoot } from 'react-dom/client';
import '../ui/global.css';
import { recallSession } from '../backend/local/LocalAccounts';
import { connectLocalBackend } from '../backend/local/LocalBackend';
import { browserStorage } from '../backend/storage';
import { requestPortrait, showLaunchFailure } from '../device/screen';
import { systemNotices } from '../device/systemNotices';
import { Backend } from '../registry/contracts/Backend';
import { appScope } from '../registry/services';
import { settings } from '../settings';
import { healPictures } from '../ui/pictures/healPictures';
import { keepHeightWhileTyping } from '../ui/steadyHeight';
import { reportCrashes } from './crashReports';
import { RootView } from './RootView';
import { registerAppServices } from './registerAppServices';

/** From the opened address to the first screen, in order. */
export async function startUp(): Promise<void> {
  try {
    requestPortrait();
    healPictures();
    keepHeightWhileTyping();
    const backendPlace = { url: settings.backendUrl, storage: browserStorage() };
    await recallSession(backendPlace.url, backendPlace.storage);
    const backend = connectLocalBackend({ ...backendPlace, notices: systemNotices });
    appScope.register(Backend, backend);
    reportCrashes(backend.eventLog);
    await registerAppServices(backend);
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
