import { Capacitor } from '@capacitor/core';
import { openUrl } from '../../device/openUrl';
import { settings } from '../../settings';

/** In a browser the new version comes with the page. */
export function updateGame(): void {
  if (Capacitor.isNativePlatform()) void openUrl(settings.storeAddress, true);
  else location.reload();
}
