import { createRoot } from 'react-dom/client';
import '../ui/global.css';
import { connectLocalBackend } from '../backend/local/LocalBackend';
import { browserStorage } from '../backend/storage';
import { requestPortrait, showLaunchFailure } from '../device/screen';
import { Backend } from '../registry/contracts/Backend';
import { appScope } from '../registry/services';
import { settings } from '../settings';
import { healPictures } from '../ui/pictures/healPictures';
import { reportCrashes } from './crashReports';
import { RootView } from './RootView';
import { registerAppServices } from './registerAppServices';

/** From the opened address to the first screen, in order. */
export async function startUp(): Promise<void> {
  try {
    requestPortrait();
    healPictures();
    const backend = connectLocalBackend({ url: settings.backendUrl, storage: browserStorage() });
    appScope.register(Backend, backend);
    reportCrashes(backend.eventLog);
    await registerAppServices(backend);
    createRoot(document.getElementById('app') as HTMLElement).render(<RootView />);
  } catch (error) {
    console.error('Start-up failed', error);
    showLaunchFailure();
  }
}
