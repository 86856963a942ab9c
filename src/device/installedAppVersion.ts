import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';
import { loadOnce } from '../state/loadOnce';

export interface InstalledVersion {
  readonly version: string;
  readonly buildNumber: string;
}

/** Build time as a number that increases with every build: "2612310703". */
const builtNumber = () => __BUILD_TIME__.replace(/\D/g, '').slice(2, 12);

/** Returns the version of the running app; in a browser, that of the build. */
export const installedAppVersion = loadOnce(async (): Promise<InstalledVersion> => {
  if (!Capacitor.isNativePlatform()) return { version: __APP_VERSION__, buildNumber: builtNumber() };
  const { version, build } = await App.getInfo();
  return { version, buildNumber: build };
});
