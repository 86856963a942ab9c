import { Capacitor } from '@capacitor/core';
import { openUrl } from '../../device/openUrl';
import { settings } from '../../settings';
import { reloadGame } from '../../ui/loading/reloadGame';

/** Opens the store. In a browser, reloading the page brings the new version. */
export const updateGame = (): Promise<unknown> =>
  Capacitor.isNativePlatform() ? openUrl(settings.storeAddress, true) : reloadGame();
