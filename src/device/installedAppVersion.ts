import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';

export interface InstalledVersion {
  readonly version: string;
  readonly buildNumber: string;
}

let installed: Promise<InstalledVersion> | undefined;

/** Build time as a number that increases with every build: "2612310703". */
const builtNumber = () => __BUILD_TIME__.replace(/\D/g, '').slice(2, 12);

/** Returns the version of the running app; in a browser, that of the build. */
export function installedAppVersion(): Promise<InstalledVersion> {
  installed ??= Capacitor.isNativePlatform()
    ? App.getInfo().then(({ version, build }) => ({ version, buildNumber: build }))
    : Promise.resolve({ version: __APP_VERSION__, buildNumber: builtNumber() });
  return installed;
}
