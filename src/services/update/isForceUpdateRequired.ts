import { installedAppVersion } from '../../device/installedAppVersion';
import { RemoteConfigService } from '../../registry/contracts/RemoteConfigService';
import { service } from '../../registry/services';
import { delayMilliseconds } from '../../state/waits';
import { isVersionBelow } from './version';

/** Nobody is kept out by a configuration that doesn't come. */
const configTimeout = 3000;

/** Whether this version is too old to play. A version that cannot be read never blocks a player. */
export async function isForceUpdateRequired(): Promise<boolean> {
  try {
    const minimum = await Promise.race([
      service(RemoteConfigService).minAppVersion(),
      delayMilliseconds(configTimeout),
    ]);
    if (minimum === undefined) throw new Error('The configuration has not come yet');
    const { version } = await installedAppVersion();
    return isVersionBelow(version, minimum);
  } catch (error) {
    console.warn('The version check failed', error);
    return false;
  }
}
